import { createAlerts } from './model/alerts.ts'
import type { Cart } from './model/carts.ts'
import * as company from './model/company.ts'
import { createCounts } from './model/counts.ts'
import { createCustomers, regions } from './model/customers.ts'
import { cars, createDrivers } from './model/drivers.ts'
import { createGoods } from './model/goods.ts'
import { createOrders } from './model/orders.ts'
import { createOutbounds } from './model/outbounds.ts'
import { createPickingOrders } from './model/pickingOrders.ts'
import { createPurchases } from './model/purchases.ts'
import { createStockIns } from './model/stockIns.ts'
import { createVisits } from './model/visits.ts'
import { createWaybills, type Report } from './model/waybills.ts'
import { companyConfig, notices, settings } from './model/workspace.ts'

/** Creates the sample data, which the answers read and change. Connected and standalone companies share it. */
export function createModel() {
  const staff = company.staff()
  const lists = {
    levels: company.levels(),
    warehouses: company.warehouses(),
    suppliers: company.suppliers(),
    goodsTags: company.goodsTags(),
    storageAreas: company.storageAreas(),
  }
  const stock = createGoods(lists)
  const salesmen = staff.filter((person) => person.roleId === 12)
  const customers = createCustomers(lists.levels, salesmen)
  const sales = createOrders(customers, stock.goods)
  const buyers = staff.filter((person) => person.roleId === 16)
  const pickingOrders = createPickingOrders(sales.orders, stock.goods, staff)
  const drivers = createDrivers(staff)
  const purchasing = createPurchases(stock.goods, lists.suppliers, buyers)
  return {
    users: company.users(staff),
    staff,
    roles: company.roles(),
    stores: company.stores(),
    departments: company.departments(),
    regions: regions(),
    customerTypes: company.customerTypes(),
    routes: company.routes(),
    paymentAccounts: company.paymentAccounts(),
    paymentTypes: company.paymentTypes(),
    specifications: company.specifications(),
    ...lists,
    ...stock,
    customers,
    ...sales,
    outbounds: createOutbounds(sales.orders),
    pickingOrders,
    drivers,
    cars: cars(),
    waybills: createWaybills(pickingOrders, sales.orders, customers, drivers),
    /** Positions that drivers have reported, oldest first. */
    reports: [] as Report[],
    ...purchasing,
    stockIns: createStockIns(purchasing.purchases),
    ...createCounts(stock.goods, staff),
    alerts: createAlerts(stock.goods),
    visits: createVisits(customers, salesmen),
    carts: [] as Cart[],
    /** Remarks on goods, by `remarkKey`. */
    remarks: {} as Record<string, string>,
    config: companyConfig(),
    settings: settings(),
    notices: notices(),
    /** Contents of the last exported file. */
    exported: '',
    /** Ids of the functions on the home tab, by user id. */
    grids: {} as Record<string, number[]>,
  }
}
export type Model = ReturnType<typeof createModel>
