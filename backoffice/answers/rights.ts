import { rights as known } from '../model/company.ts'
import type { Model } from '../model.ts'
import type { Answers, Params } from '../reply.ts'

function granted({ roleId }: Params, { roles }: Model, names: string[]) {
  const own = (roles.find(({ id }) => id === Number(roleId)) ?? roles[0]).rights
  return Object.fromEntries(names.map((name) => [name, own.includes(name)]))
}

export const rights: Answers = {
  getPhonePowerInfoByUserDock: (params, model) => granted(params, model, known.dock),
  getPowerInfoByUserAlone: (params, model) => granted(params, model, known[params.type as keyof typeof known] ?? []),
  getRoleInfoByRole: (params, model) => granted(params, model, known.sorting),
}
