import { getDistance, readPoint } from '../../src/utils/distance.ts'
import { type Customer, homeAddress, newCustomer } from '../model/customers.ts'
import { amountOf, dueOf, type Order } from '../model/orders.ts'
import { cents, words } from '../model/random.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, ErrorReply, findById, includesCode, type Params, pageOf } from '../reply.ts'
import { flattenClasses } from './goods.ts'

const payments = [
  { id: 1, payName: '货到付款', code: 'receipt' },
  { id: 2, payName: '在线支付', code: 'online' },
  { id: 3, payName: '储值支付', code: 'stored' },
]

const customerOf = (userId: unknown, { customers }: Model) => findById(customers, userId)
const ordersOf = (customer: Customer, { orders }: Model) => orders.filter((order) => order.customerId === customer.id)
const owedFor = (orders: Order[]) => cents(orders.reduce((sum, order) => sum + dueOf(order), 0))

/** `isMatch` checks the filters that only one kind of company has. */
const list =
  (isMatch: (customer: Customer, params: Params, model: Model) => boolean): Answer =>
  (params, model) => {
    const { keyWord = '', latitude, longitude } = params
    const matches = model.customers.filter(
      (customer) =>
        `${customer.businessName} ${customer.realName} ${customer.mobile} ${customer.custNo}`.includes(keyWord) &&
        includesCode(params.userId, customer.id) &&
        includesCode(params.deptId, customer.deptId) &&
        includesCode(params.statusStr, customer.status) &&
        includesCode(params.originStr, customer.origin) &&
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

/** Detail fields that both kinds of company have. */
function commonFields(customer: Customer, model: Model) {
  const { balance, isAllowLogin, ...record } = customer
  const orders = ordersOf(customer, model)
  const last = orders.at(-1)
  return {
    ...record,
    createDays: Math.floor((Date.now() - Date.parse(customer.gmtCreate)) / 86400000),
    regionName: findById(model.regions, customer.regionId)?.regionName,
    deptName: findById(model.departments, customer.deptId).deptName,
    saleMan: findById(model.staff, customer.salesmanId).name,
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
  const goodsOf = (id: number) => findById(model.goods, id)
  return {
    goods: topFive(orders, 'goodsName', (id) => goodsOf(id).goodsName).map(({ goodsName }) => ({
      goodsName,
      imageUrl: model.goods.find((goods) => goods.goodsName === goodsName)!.imageUrl,
    })),
    types: topFive(orders, 'goodsTypeName', (id) => findById(flattenClasses(model.classes), goodsOf(id).classId).name),
    brands: topFive(orders, 'goodsBrandName', (id) => findById(model.brands, goodsOf(id).brandId)?.label),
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
  updateCustomer(customer, params, { deptId: findById(staff, ids.salesmanId).deptId, ...ids })
  customer.addresses.push(homeAddress(customer))
  customers.unshift(customer)
}

const activate = ({ userId, id }: Params, model: Model) => {
  customerOf(userId ?? id, model).status = 1
}

const addresses: Answer = ({ userId }, model) => customerOf(userId, model).addresses

const ownerOf = (addrId: unknown, { customers }: Model) =>
  customers.find(({ addresses }) => findById(addresses, addrId))!

function addressDetail({ addrId }: Params, model: Model) {
  const owner = ownerOf(addrId, model)
  return { ...findById(owner.addresses, addrId), customerId: owner.id }
}

const addAddress: Answer = ({ customerId, userId, addrName, addrPhone, addr = '', detailAddr }, model) => {
  const { addresses } = customerOf(customerId ?? userId, model)
  const id = Date.now()
  addresses.push({ id, name: addrName, phone: addrPhone, addr, detailAddr, isDefault: !addresses.length })
}

const updateAddress: Answer = ({ addrId, addrName, addrPhone, addr, detailAddr }, model) => {
  const address = findById(ownerOf(addrId, model).addresses, addrId)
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
      includesCode(params.custLevel, customer.levelId) &&
      includesCode(params.typeStr, customer.custType) &&
      includesCode(params.branchNo, findById(model.warehouses, customer.warehouseId).no) &&
      includesCode(params.supRegionNo, findById(model.regions, customer.regionId)?.regionNo) &&
      includesCode(params.businessCode, findById(model.staff, customer.salesmanId).businessCode) &&
      includesCode(params.supTypeNo, findById(model.customerTypes, customer.typeId)?.supTypeNo) &&
      (!params.payWay || codes.some((code) => includesCode(params.payWay, code)))
    )
  }),
  getAllReceptionUserInfoAlone: list(
    (customer, params) =>
      includesCode(params.levelId, customer.levelId) &&
      includesCode(params.warehouseId, customer.warehouseId) &&
      includesCode(params.searchSysUserId, customer.salesmanId) &&
      includesCode(params.regionId, customer.regionId) &&
      (!params.payTypeList || customer.payWays.some((payWay) => params.payTypeList.includes(String(payWay)))),
  ),

  getReceptionUserDetailInfoDock({ userId }, model) {
    const customer = customerOf(userId, model)
    const { goods, types, brands } = favourites(customer, model)
    const store = model.stores.find(({ storeNo }) => storeNo === customer.storeNo)
    const warehouse = findById(model.warehouses, customer.warehouseId)
    return {
      ...commonFields(customer, model),
      custLevel: customer.levelId,
      supRegionNo: findById(model.regions, customer.regionId)?.regionNo,
      businessCode: findById(model.staff, customer.salesmanId).businessCode,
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
      levelName: findById(model.levels, customer.levelId).levelName,
      sysUserId: customer.salesmanId,
      warehouseName: findById(model.warehouses, customer.warehouseId).name,
      routeName: findById(model.routes, customer.routeId)?.routeName,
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
      salesmanId: model.staff.find(({ businessCode }) => businessCode === params.businessCode)?.id ?? 101,
      warehouseId: model.warehouses.find(({ no }) => no === params.branchNo)?.id ?? 201,
      creditAmount: Number(params.creditAmt),
      isAllowLogin: params.isAllowLogin === 'true',
    }),
  updateReceptionUserInfo: (params, model) =>
    updateCustomer(customerOf(params.userId, model), params, {
      levelId: Number(params.levelId),
      regionId: Number(params.regionId),
      salesmanId: Number(params.sysUserId) || 101,
      warehouseId: Number(params.warehouseId) || 201,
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
