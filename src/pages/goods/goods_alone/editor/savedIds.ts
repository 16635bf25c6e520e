import type { LevelPrice } from '@/store/goodsParts'
import { levelsOf } from './prices'
import type { Goods } from './record'
import { keyOf } from './specifications'

type Parts = Pick<Goods, 'units' | 'specifications' | 'rows' | 'levels'>

/** Copies the ids of data that was saved in the meantime: sent again without them, it would be saved twice. */
export function copyIds(goods: Parts, saved: Parts) {
  const copyLevelIds = (levels: LevelPrice[] = [], savedLevels: LevelPrice[] = []) => {
    for (const level of levels)
      level.id ||= savedLevels.find(({ userLevelId }) => userLevelId === level.userLevelId)?.id
  }
  for (const [index, unit] of goods.units.entries()) {
    const same = saved.units[index]
    unit.id ||= same?.id
    copyLevelIds(unit.orderPriceList, same?.orderPriceList)
  }
  for (const specification of goods.specifications) {
    const same = saved.specifications.find(({ largeSpecificationId: id }) => id === specification.largeSpecificationId)
    specification.id ??= same?.id
    specification.largeSpecificationSort ??= same?.largeSpecificationSort
    for (const value of specification.smallSpecificationInfoMapList) {
      value.id ??= same?.smallSpecificationInfoMapList.find(
        ({ smallSpecificationId: id }) => id === value.smallSpecificationId,
      )?.id
    }
  }
  for (const row of goods.rows) {
    const same = saved.rows.find((savedRow) => keyOf(savedRow) === keyOf(row))
    row.specificationId ??= same?.specificationId
    row.smallSpecificationRelationIdGroup ??= same?.smallSpecificationRelationIdGroup
    row.largeSpecificationRelationIdGroup ??= same?.largeSpecificationRelationIdGroup
    row.levelSpecificationInfoList = levelsOf(row.levelSpecificationInfoList, goods.levels)
    copyLevelIds(row.levelSpecificationInfoList, same?.levelSpecificationInfoList)
  }
}
