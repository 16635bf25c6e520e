import type { UserInfo } from '../../src/store/storage.ts'
import { words } from './random.ts'

export const warehouses = () =>
  words('总仓 萧山分仓 余杭分仓 冷链仓 滨江前置仓 退货仓').map((name, index) => ({
    id: 201 + index,
    no: `000${index + 1}`,
    name,
  }))

/** Shops of a connected company. */
export const stores = () =>
  words('总部 滨江店 湖滨店 城西店 钱江新城店 临平店 富阳店 下沙店').map((storeName, index) => ({
    id: 221 + index,
    storeNo: `0${index}`,
    storeName,
  }))

export const departments = () =>
  words('销售一部 销售二部 餐饮渠道部 商超渠道部 采购部 仓储部 配送部 财务部').map((deptName, index) => ({
    id: 241 + index,
    deptName,
  }))

/** The ids are the price level codes of connected companies. */
export const levels = () => [
  { id: 1, levelName: '一级批发价', discount: 0.86 },
  { id: 2, levelName: '二级批发价', discount: 0.9 },
  { id: 3, levelName: '三级批发价', discount: 0.94 },
  { id: 6, levelName: '零售价', discount: 1 },
  { id: 7, levelName: '一级会员价', discount: 0.97 },
]

export const customerTypes = () =>
  words('社区便利店 连锁超市 餐饮饭店 企事业食堂 农贸市场 学校幼儿园 酒店民宿').map((supTypeName, index) => ({
    id: 261 + index,
    supTypeNo: `0${index + 1}`,
    supTypeName,
  }))

export const routes = () =>
  words('滨江一线 滨江二线 萧山东线 萧山南线 城西线 临平线 富阳线 下沙线').map((routeName, index) => ({
    id: 281 + index,
    routeName,
  }))

export const suppliers = () =>
  words(
    '"金穗"粮&油1#公司 禾香源米业 老灶坊食品厂 鲜味斋调味品公司 果满枝饮品公司 山泉谷水业 悦牧乳业 土家园农业合作社 洁之纯日化 绵柔坊家纺 古越坊酒厂 杭州勾庄农副产品批发市场三区综合交易中心',
  ).map((name, index) => ({ id: 301 + index, no: `G${101 + index}`, name }))

export const goodsTags = () =>
  words('新品 热销 进口 有机 临期特惠').map((goodsPromoName, index) => ({ id: 321 + index, goodsPromoName }))

/** Specifications that goods can differ in, with their values. */
export const specifications = () =>
  ['颜色 浅灰 藏青 豆沙粉 米白 墨绿', '尺码 小号 中号 大号', '口味 原味 香辣'].map((line, index) => {
    const [largeSpecificationName, ...values] = words(line)
    const largeSpecificationId = 701 + index * 10
    const smallSpecificationInfoMapList = values.map((smallSpecificationName, index) => ({
      smallSpecificationId: largeSpecificationId + 1 + index,
      smallSpecificationName,
    }))
    return { largeSpecificationId, largeSpecificationName, smallSpecificationInfoMapList }
  })

export const storageAreas = () =>
  words('常温A 常温B 冷藏 冷冻').map((reservoirAreaName, area) => ({
    id: 341 + area,
    reservoirAreaName,
    locations: Array.from({ length: 16 }, (_, index) => ({
      id: 400 + area * 20 + index,
      locationName: `${'ABCD'[index >> 2]}0${(index % 4) + 1}`,
    })),
  }))

export const paymentAccounts = () =>
  words('对公账户（工商银行） 微信收款 支付宝收款 现金 客户预付款').map((accountName, index) => ({
    id: 501 + index,
    accountName,
    isDefault: index === 0,
    isMemberStoredDefault: index === 4,
  }))

/** `payType`: 1 and 2 by QR code, 3 from the prepaid balance, 5 cash. */
export const paymentTypes = () =>
  words('微信支付 支付宝支付 客户预付款 银行转账 现金').map((receivePaymentName, index) => ({
    id: 521 + index,
    receivePaymentName,
    payType: index + 1,
    showPage: '1,2',
    isShowOnlinePay: index < 2,
  }))

/** All rights by area. The numbers are the `type` of the request. */
export const rights = {
  dock: words(
    'valetOrder valetRefund purchaseWarehousing userAdd customerInvitation customerMap orderLook refundOrderLook customerLook shortageRefund goodsLook goodsShelve goodsUpdate valetOrderUpdatePrice valetOrderApplySpecial orderPrint orderUpdate orderTranWhole orderInvalid wholesaleOrderPrint refundOrderPrint reviewRefundOrder refundOrderInvalid valetRefundUpdatePrice purchaseOrderPrint userActivate userStop userUpdate userPasswordLook userPasswordUpdate businessAnalysis customerAnalysis goodsAnalysis inventoryAnalysis',
  ),
  1: words('goodsLook goodsMaintain goodsInPrice'),
  2: words(
    'valetOrder freePriceAdjustment orderReview orderOut orderDeliver orderCancel orderUpdate refundOrderReview',
  ),
  3: words('userAddOrUpdate userMaintain'),
  4: words('analysisOverview businessAnalysis goodsAnalysis customerAnalysis inventoryAnalysis'),
  7: words('addPurchaseOrder purchaseOrderReview inWarehouseOrderReview'),
  sorting: words('viewPickTasks viewPickRecords viewStockStatistics viewStockGoods viewPickReport'),
}

/** `functions` are on the home tab of standalone companies until the user changes it. */
export const roles = () => [
  {
    id: 11,
    roleName: '经理',
    rights: Object.values(rights).flat(),
    functions: [1, 2, 3, 7, 55, 64, 37, 49, 50, 35, 12, 41],
  },
  {
    id: 12,
    roleName: '业务员',
    rights: words('valetOrder valetRefund userAddOrUpdate customerLook customerMap orderLook goodsLook'),
    functions: [1, 2, 3, 5, 7, 11, 12, 13],
  },
  {
    id: 13,
    roleName: '拣货员',
    rights: words('goodsLook viewPickTasks viewPickRecords'),
    functions: [37, 61, 62],
  },
  {
    id: 14,
    roleName: '复核员',
    rights: words('goodsLook viewPickRecords viewStockStatistics'),
    functions: [32, 33, 34],
  },
  { id: 15, roleName: '司机', rights: words('customerLook customerMap'), functions: [49, 50, 51, 12] },
  {
    id: 16,
    roleName: '采购员',
    rights: words('goodsLook goodsInPrice addPurchaseOrder purchaseWarehousing'),
    functions: [55, 21, 22, 23, 64, 31, 38],
  },
]

/** Name, last digit of the role id, last digit of the department id. */
export const staff = () =>
  words(
    '周明远11 陈晓燕21 王建国21 李文博22 赵雅琴22 孙志强23 钱立新23 吴佳怡24 郑海涛24 欧阳雪梅24 冯大勇36 沈国平36 韩小龙46 杨建平57 朱铁军57 许静65 何丽娟21 罗文彬22 高翔23 林小芸24 郭庆丰36 马晓宇46 梁师杰57 宋佳65',
  ).map((entry, index) => ({
    id: 101 + index,
    name: entry.slice(0, -2),
    roleId: 10 + Number(entry.at(-2)),
    deptId: 240 + Number(entry.at(-1)),
    businessCode: String(1001 + index),
    mobile: String(13857102601 + index * 371),
  }))
export type Person = ReturnType<typeof staff>[number]

export type User = UserInfo & { userName: string; mobile: string; password: string }

export const accountOf = (person: Person, dock: boolean, userName: string): User => ({
  id: person.id,
  companyId: dock ? '100001' : '200001',
  userName,
  mobile: person.mobile,
  password: '123456',
  roleId: person.roleId,
  dock,
  name: person.name,
  companyName: dock ? '杭州鲜达食品百货' : '杭州鲜达食品直营',
  businessCode: person.businessCode,
  storeNo: person.roleId === 11 ? '*' : '00',
  storeName: '总部',
  branchNo: '0001',
  branchId: 201,
  branchName: '总仓',
  isDefault: person.roleId === 11,
  isDriver: person.roleId === 15,
  isDefaultPick: person.roleId === 13,
  isDefaultAuditor: person.roleId === 14,
  isSuper: person.roleId === 11,
  isOffLine: false,
  isOffline: false,
})

/** All companies have the same staff. The manager has an account in two of them, with the same mobile number. */
export const users = (staff: Person[]) => {
  const [manager, dockSalesman, aloneSalesman] = staff
  const withRole = (role: number) => staff.filter(({ roleId }) => roleId === role)
  const [driver, photographer] = withRole(15)
  const photoCompany = { companyId: '100050', companyName: '杭州鲜达食品配送' } // customers sign by photo
  const reviewCompany = { companyId: '100875', companyName: '杭州鲜达食品仓储' } // picked orders are reviewed
  return [
    accountOf(manager, true, 'dock'),
    accountOf(manager, false, 'alone'),
    accountOf(dockSalesman, true, 'sales'),
    accountOf(aloneSalesman, false, 'sales'),
    accountOf(driver, false, 'driver'),
    { ...accountOf(photographer, false, 'driver'), ...photoCompany },
    { ...accountOf(withRole(13)[0], false, 'pick'), ...reviewCompany },
    { ...accountOf(withRole(14)[0], false, 'review'), ...reviewCompany },
  ]
}
