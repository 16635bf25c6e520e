import { rights as allRights } from '../model/company.ts'
import type { Model } from '../model.ts'
import type { Answers, Params } from '../reply.ts'

function toRights({ roleId }: Params, { roles }: Model, names: string[]) {
  const roleRights = (roles.find(({ id }) => id === Number(roleId)) ?? roles[0]).rights
  return Object.fromEntries(names.map((name) => [name, roleRights.includes(name)]))
}

export const rights: Answers = {
  getPhonePowerInfoByUserDock: (params, model) => toRights(params, model, allRights.dock),
  getPowerInfoByUserAlone: (params, model) =>
    toRights(params, model, allRights[params.type as keyof typeof allRights] ?? []),
  getRoleInfoByRole: (params, model) => toRights(params, model, allRights.sorting),
}
