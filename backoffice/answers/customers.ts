import { getDistance, readPoint } from '../../src/utils/distance.ts'
import { type Customer, homeAddress, newCustomer } from '../model/customers.ts'
import type { GoodsClass } from '../model/goods.ts'
import { amountOf, dueOf, type Order } from '../model/orders.ts'
import { cents, words } from '../model/random.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, ErrorReply, type Params, pageOf } from '../reply.ts'

const payments = [
  { id: 1, payName: '货到付款', code: 'receipt' },
  { id: 2, payName: '在线支付', code: 'online' },
  { id: 3, payName: '储值支付', code: 'stored' },
]

const find = <Row extends { id: number }>(rows: Row[], id: unknown) => rows.find((row) => row.id === Number(id))
const customerOf = (userId: unknown, { customers }: Model) => find(customers, userId)!
const ordersOf = (customer: Customer, { orders }: Model) => orders.filter((order) => order.customerId === customer.id)
const owedFor = (orders: Order[]) => cents(orders.reduce((sum, order) => sum + dueOf(order), 0))

/** Whether a comma-separated filter contains the value. An empty filter matches everything. */
const isIn = (value: unknown, codes?: string) => !codes || codes.split(',').includes(String(value))

/** `isMatch` checks the filters that only one kind of company has. */
const list =
  (isMatch: (customer: Customer, params: Params, model: Model) => boolean): Answer =>
  (params, model) => {
    const { keyWord = '', latitude, longitude } = params
    const matches = model.customers.filter(
      (customer) =>
        `${customer.businessName} ${customer.realName} ${customer.mobile} ${customer.custNo}`.includes(keyWord) &&
        isIn(customer.id, params.userId) &&
        isIn(customer.deptId, params.deptId) &&
        isIn(customer.status, params.statusStr) &&
        isIn(customer.origin, params.originStr) &&
        (params.isPositioning !== '1' || customer.positioningLongitudeAndLatitude) &&
        isMatch(customer, params, model),
    )
    const rows = pageOf(matches, params).map(({ password, addresses, ...customer }) => {
      const orders = ordersOf(customer as Customer, model)
      const position = customer.positioningLongitudeAndLatitude
      return {
        ...customer,
        owedAmount: owedFor(orders),
        recentOrderTime: orders.at(-1)?.time,
        distance: latitude && position ? getDistance({ latitude, longitude }, readPoint(position)) : undefined,
      }
    })
    return { list: rows, totalCount: matches.length }
  }

/** The five best sellers with their share of the sales in percent. */
function topFive(orders: Order[], label: string, nameOf: (goodsId: number) => string | undefined) {
  const amounts = new Map<string, number>()
  for (const { goodsId, num, price } of orders.flatMap((order) => order.lines)) {
    const name = nameOf(goodsId)
    if (name) amounts.set(name, (amounts.get(name) ?? 0) + num * price)
  }
  const total = [...amounts.values()].reduce((sum, amount) => sum + amount, 0)
  const ranked = [...amounts].sort(([, a], [, b]) => b - a).slice(0, 5)
  return ranked.map(([name, amount]) => ({ [label]: name, salesPercent: cents((amount / total) * 100) }))
}

const flattenClasses = (classes: GoodsClass[]): GoodsClass[] =>
  classes.flatMap((goodsClass) => [goodsClass, ...flattenClasses(goodsClass.children ?? [])])

/** Detail fields that both kinds of company have. */
function commonFields(customer: Customer, model: Model) {
  const { balance, isAllowLogin, ...record } = customer
  const orders = ordersOf(customer, model)
  const last = orders.at(-1)
  return {
    ...record,
    createDays: Math.floor((Date.now() - Date.parse(customer.gmtCreate)) / 86400000),
    regionName: find(model.regions, customer.regionId)?.regionName,
    deptName: find(model.departments, customer.deptId)!.deptName,
    saleMan: find(model.staff, customer.salesmanId)!.name,
    orderNum: orders.length,
    arrearsOrderNum: orders.filter(dueOf).length,
    arrearsOrderAmount: owedFor(orders),
    recentOrderTime: last?.time,
    recentOrderAmount: last && amountOf(last),
  }
}

/** What the customer buys most. The field names differ between the two kinds of company. */
function favourites(customer: Customer, model: Model) {
  const orders = ordersOf(customer, model)
  const goodsOf = (id: number) => find(model.goods, id)!
  return {
    goods: topFive(orders, 'goodsName', (id) => goodsOf(id).goodsName).map(({ goodsName }) => ({
      goodsName,
      imageUrl: model.goods.find((goods) => goods.goodsName === goodsName)!.imageUrl,
    })),
    types: topFive(orders, 'goodsTypeName', (id) => find(flattenClasses(model.classes), goodsOf(id).classId)!.name),
    brands: topFive(orders, 'goodsBrandName', (id) => find(model.brands, goodsOf(id).brandId)?.label),
  }
}

/** Text fields that weren't sent keep their values. */
function updateCustomer(customer: Customer, params: Params, ids: Partial<Customer>) {
  const texts = ['businessName', 'realName', 'mobile', 'phone', 'email', 'idCard', 'account', 'password'] as const
  for (const name of texts) customer[name] = params[name] ?? customer[name]
  customer.positioningAddress = params.positioningAddress ?? params.detailAddr ?? ''
  customer.positioningLongitudeAndLatitude = params.longitude && `${params.longitude},${params.latitude}`
  Object.assign(customer, ids)
  customer.deptId = Number(params.deptId) || customer.deptId
}

function addCustomer(params: Params, { customers, staff }: Model, ids: Partial<Customer> & { salesmanId: number }) {
  if (customers.some((customer) => customer.account === params.account)) throw new ErrorReply(400, '登录账号已存在')
  const customer = newCustomer(Math.max(...customers.map(({ id }) => id)) + 1)
  updateCustomer(customer, params, { deptId: find(staff, ids.salesmanId)!.deptId, ...ids })
  customer.addresses.push(homeAddress(customer))
  customers.unshift(customer)
}

const activate = ({ userId, id }: Params, model: Model) => {
  customerOf(userId ?? id, model).status = 1
}

const addresses: Answer = ({ userId }, model) => customerOf(userId, model).addresses

const ownerOf = (addrId: unknown, { customers }: Model) => customers.find(({ addresses }) => find(addresses, addrId))!

function addressDetail({ addrId }: Params, model: Model) {
  const owner = ownerOf(addrId, model)
  return { ...find(owner.addresses, addrId), customerId: owner.id }
}

const addAddress: Answer = ({ customerId, userId, addrName, addrPhone, addr = '', detailAddr }, model) => {
  const { addresses } = customerOf(customerId ?? userId, model)
  const id = Date.now()
  addresses.push({ id, name: addrName, phone: addrPhone, addr, detailAddr, isDefault: !addresses.length })
}

const updateAddress: Answer = ({ addrId, addrName, addrPhone, addr, detailAddr }, model) => {
  const address = find(ownerOf(addrId, model).addresses, addrId)!
  Object.assign(address, { name: addrName, phone: addrPhone, addr: addr ?? address.addr, detailAddr })
}

const deleteAddress: Answer = ({ addrId }, model) => {
  const owner = ownerOf(addrId, model)
  owner.addresses = owner.addresses.filter((address) => address.id !== Number(addrId))
}

const area = (label: string, children?: object[]) => ({ label, value: label, children })

export const customers: Answers = {
  getAllReceptionUserInfoDock: list((customer, params, model) => {
    const codes = payments.filter(({ id }) => customer.payWays.includes(id)).map(({ code }) => code)
    return (
      isIn(customer.levelId, params.custLevel) &&
      isIn(customer.custType, params.typeStr) &&
      isIn(find(model.warehouses, customer.warehouseId)!.no, params.branchNo) &&
      isIn(find(model.regions, customer.regionId)?.regionNo, params.supRegionNo) &&
      isIn(find(model.staff, customer.salesmanId)!.businessCode, params.businessCode) &&
      isIn(find(model.customerTypes, customer.typeId)?.supTypeNo, params.supTypeNo) &&
      (!params.payWay || codes.some((code) => isIn(code, params.payWay)))
    )
  }),
  getAllReceptionUserInfoAlone: list(
    (customer, params) =>
      isIn(customer.levelId, params.levelId) &&
      isIn(customer.warehouseId, params.warehouseId) &&
      isIn(customer.salesmanId, params.searchSysUserId) &&
      isIn(customer.regionId, params.regionId) &&
      (!params.payTypeList || customer.payWays.some((payWay) => params.payTypeList.includes(String(payWay)))),
  ),

  getReceptionUserDetailInfoDock({ userId }, model) {
    const customer = customerOf(userId, model)
    const { goods, types, brands } = favourites(customer, model)
    const store = model.stores.find(({ storeNo }) => storeNo === customer.storeNo)
    const warehouse = find(model.warehouses, customer.warehouseId)!
    return {
      ...commonFields(customer, model),
      custLevel: customer.levelId,
      supRegionNo: find(model.regions, customer.regionId)?.regionNo,
      businessCode: find(model.staff, customer.salesmanId)!.businessCode,
      branchNo: store?.storeNo ?? warehouse.no,
      branchName: store?.storeName ?? warehouse.name,
      creditAmt: customer.creditAmount,
      isAllowLogin: customer.isAllowLogin,
      topFiveGoodsList: goods,
      typeFrequentlyGoodsList: types,
      brandFrequentlyGoodsList: brands,
    }
  },
  getReceptionUserDetailAlone({ userId }, model) {
    const customer = customerOf(userId, model)
    const { goods, types, brands } = favourites(customer, model)
    return {
      ...commonFields(customer, model),
      levelName: find(model.levels, customer.levelId)!.levelName,
      sysUserId: customer.salesmanId,
      warehouseName: find(model.warehouses, customer.warehouseId)!.name,
      routeName: find(model.routes, customer.routeId)?.routeName,
      paymentId: customer.payWays.join(','),
      balance: customer.balance,
      topFiveGoodsList: goods.map(({ goodsName, imageUrl }) => ({ goodsName, goodsImgUrl: imageUrl })),
      typeOftenGoodsList: types,
      brandOftenGoodsList: brands,
    }
  },

  activateReceptionUserDock: activate,
  updateReceptionUserStatusDock({ userId, status }, model) {
    customerOf(userId, model).status = Number(status)
  },
  updateUserStatusInfo({ id, sign }, model) {
    customerOf(id, model).status = sign === '3' ? 2 : 1
  },

  addReceptionUserInfoDock: (params, model) =>
    addCustomer(params, model, {
      salesmanId: Number(params.businessId) || 101,
      warehouseId: model.warehouses.find(({ no }) => no === params.branchNo)?.id ?? 201,
    }),
  addReceptionUserInfo: (params, model) =>
    addCustomer(params, model, {
      salesmanId: Number(params.salesmanId) || 101,
      warehouseId: Number(params.warehouseId) || 201,
      levelId: Number(params.levelId),
      regionId: Number(params.regionId),
      routeId: Number(params.routeId),
    }),
  updateReceptionUserInfoDock: (params, model) =>
    updateCustomer(customerOf(params.userId, model), params, {
      levelId: Number(params.custLevel),
      regionId: model.regions.find(({ regionNo }) => regionNo === params.regionNo)?.id ?? 0,
      salesmanId: model.staff.find(({ businessCode }) => businessCode === params.businessCode)?.id,
      warehouseId: model.warehouses.find(({ no }) => no === params.branchNo)?.id ?? 201,
      creditAmount: Number(params.creditAmt),
      isAllowLogin: params.isAllowLogin === 'true',
    }),
  updateReceptionUserInfo: (params, model) =>
    updateCustomer(customerOf(params.userId, model), params, {
      levelId: Number(params.levelId),
      regionId: Number(params.regionId),
      salesmanId: Number(params.sysUserId),
      warehouseId: Number(params.warehouseId),
      routeId: Number(params.routeId),
      creditAmount: Number(params.creditAmount),
      payWays: params.paymentId.split(',').filter(Boolean).map(Number),
    }),
  getPaymentInfoListAlone: () => payments,

  getCustomerAddressListInfoDock: addresses,
  getCustomerAddressListInfo: addresses,
  getCustomerAddressDetailInfoDock: addressDetail,
  getCustomerAddressDetailInfo: addressDetail,
  addCustomerAddressInfoDock: addAddress,
  addCustomerAddressInfo: addAddress,
  updateCustomerAddressInfoDock: updateAddress,
  updateCustomerAddressInfo: updateAddress,
  deleteCustomerAddressInfoDock: deleteAddress,
  deleteCustomerAddressInfoAlone: deleteAddress,
  getAllArea: () => [
    area('浙江省', [
      area(
        '杭州市',
        words('滨江区 上城区 拱墅区 西湖区 萧山区 余杭区 临平区 钱塘区 富阳区').map((name) => area(name)),
      ),
      area('绍兴市', [area('柯桥区'), area('越城区')]),
    ]),
    area('上海市', [area('上海市', [area('嘉定区'), area('闵行区')])]),
  ],

  onlineSyncUserInfo() {},
}
