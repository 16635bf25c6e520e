import type { ApiName } from '../src/utils/serverice.ts'
import { type Answer, Refuse } from './reply.ts'

export const answers: Partial<Record<ApiName, Answer>> = {
  getAutomaticUpgradeInfoDock() {
    throw new Refuse(400, '已是最新版本')
  },
}
