import { showToast } from 'vant'
import type { Ref } from 'vue'
import { useOpenAndWait } from '@/shell/screen'
import type { Query } from '@/shell/stack'
import type { GoodsParts } from '@/store/goodsParts'
import { read, write } from '@/store/storage'
import { store } from '@/store/store'
import { mergeUnits } from './prices'
import type { Goods } from './record'
import { ruleOf, toVariants, type Variant } from './specifications'

const folder = '/pages/goods/goods_alone/addGoodsBaseInfo'

/** Opens the screens on which parts of the goods are edited. Going back without saving changes nothing. */
export function useParts(goods: Ref<Goods>) {
  const openAndWait = useOpenAndWait()

  async function edit(
    screen: 'goodsUnitInfo' | 'goodsTypeList' | 'orderPriceList',
    query?: Query,
  ): Promise<GoodsParts> {
    write('goodsInfo', { goodsUnitList: goods.value.units, goodsPromotionList: goods.value.tags })
    await openAndWait(`${folder}/${screen}`, query)
    const result = read('goodsInfo')
    return result?.type ? result : {}
  }

  return {
    async chooseUnits() {
      const { goodsUnitList } = await edit('goodsUnitInfo')
      if (goodsUnitList) goods.value.units = mergeUnits(goods.value.units, goodsUnitList, !goods.value.goodsId)
    },

    async chooseTags() {
      const { goodsPromotionList } = await edit('goodsTypeList')
      if (goodsPromotionList) goods.value.tags = goodsPromotionList
    },

    async setOrderPrices() {
      const { units, goodsId } = goods.value
      if (!units.length) return showToast('请选择商品单位!')
      const { orderPriceList } = await edit('orderPriceList', { selectGoodsList: JSON.stringify(units) })
      if (!orderPriceList) return
      units.forEach((unit, index) => {
        Object.assign(unit, orderPriceList[index])
      })
      if (goodsId) goods.value.orderPrice = units[0].orderPrice
    },

    async chooseSpecifications() {
      store.specifications = goods.value.specifications
      await openAndWait(`${folder}/goodsSpecificList`)
      const { specifications } = store
      store.specifications = []
      if (!specifications.length) return
      goods.value.specifications = specifications
      goods.value.rows = toVariants(specifications, goods.value.rows)
    },

    async setLevelPrices(row: Variant, changeIndex: number) {
      store.levelPrices = row.levelSpecificationInfoList
      store.changedIndex = -1
      const smallSpecificationName = row.smallSpecificationNames.join('、')
      await openAndWait(`${folder}/zqLevealPrice`, {
        smallSpecificationName,
        changeIndex,
        orderPrice: row.orderPrice || -1,
      })
      const { levelPrices } = store
      if (store.changedIndex === changeIndex && levelPrices.length) row.levelSpecificationInfoList = levelPrices
      store.levelPrices = []
      store.changedIndex = -1
    },

    async setOrderRule(row: Variant, changeIndex: number) {
      const lessFlag = JSON.stringify(ruleOf(row))
      await openAndWait(`${folder}/lessFlagList`, { lessFlag, changeIndex })
      row.lessFlag = store.orderRule.value ?? row.lessFlag
      store.orderRule = {}
    },
  }
}
