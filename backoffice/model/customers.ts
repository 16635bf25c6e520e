import type { Person } from './company.ts'
import { createRandom, words } from './random.ts'
import { formatTime, timeOnDay } from './time.ts'

/** Name, centre (longitude, latitude), streets, and ids of the delivery routes. */
const districts = words(
  '滨江区:120.2119,30.2084:江南大道/滨盛路/长河路:281/282 上城区:120.1795,30.2459:清江路/庆春路/秋涛路:285 拱墅区:120.1504,30.3198:莫干山路/湖墅南路/登云路:285 西湖区:120.1301,30.2592:文三路/古墩路/转塘直街:285 萧山区:120.2645,30.1842:市心中路/新街大道/金城路:283/284 余杭区:119.9783,30.2738:文一西路/五常大道/良渚路:285 临平区:120.2991,30.4190:迎宾路/南苑街/朝阳西路:286 钱塘区:120.4940,30.3225:金沙大道/下沙路/青六中路:288 富阳区:119.9606,30.0487:桂花西路/春江路:287',
).map((text) => {
  const [name, centre, streets, routeIds] = text.split(':')
  return {
    name,
    centre: centre.split(',').map(Number),
    streets: streets.split('/'),
    routeIds: routeIds.split('/').map(Number),
  }
})

const areas = districts.flatMap(({ name, streets }) => streets.map((street) => `${name}${street}片区`))

export const regions = () =>
  areas.map((regionName, index) => ({ id: 541 + index, regionNo: `R${index + 1}`, regionName }))

const shops = words('好邻居 万家福 鲜又多 老陈 阿芳 惠民 小周 金百合 客再来 百汇 佳美 阿强 聚福楼 四季鲜 红太阳 福满堂')
const kinds = words('生活超市 便利店 粮油店 副食批发部 水果店 小饭馆 土菜馆 早餐铺 烟酒行')
const longNames = words('便民综合服务社食品日用品经营部 实验中学教职工食堂（东校区） 中心幼儿园膳食管理办公室')
const surnames = [...'王李张刘陈杨赵黄周吴徐孙胡朱林何郭马罗梁']
const givenNames = words('建国 月娥 雯 志强 秀英 伟 芳芳 国庆 晓东 雅静 海燕 阿毛 文斌 丽萍')

export function createCustomers(levels: { id: number }[], salesmen: Person[]) {
  const { next, between, chance, pick } = createRandom(11)
  const person = () => pick(surnames) + pick(givenNames)
  const usedNames = new Set<string>()
  return Array.from({ length: 300 }, (_, index) => {
    const id = 5001 + index
    const district = pick(districts)
    const street = pick(district.streets)
    const realName = person()
    const mobile = chance(0.92) ? `1${pick([38, 39, 50, 58, 86])}${between(10000000, 99999999)}` : ''
    const salesman = pick(salesmen)
    const custType = chance(0.15) ? 2 : 1
    const house = `${street}${between(1, 980)}号`
    const detailAddr = `${house}${pick(['', '1楼', '102室', `${between(1, 12)}幢底商`])}`
    const address = {
      id: id * 10,
      name: realName,
      phone: mobile || '0571-86001000',
      addr: `浙江省 杭州市 ${district.name}`,
      detailAddr,
      isDefault: true,
    }
    const secondAddress = {
      ...address,
      id: address.id + 1,
      name: person(),
      detailAddr: `${street}后门仓库`,
      isDefault: false,
    }
    const isLong = index % 23 === 2
    const branch = chance(0.6) && !isLong ? `（${street}店）` : ''
    const shop = isLong ? district.name + street + pick(longNames) : pick(shops) + pick(kinds)
    const name = index ? shop + branch : '"好邻居"食品&百货1#店'
    const businessName = usedNames.has(name) ? `${shop}（${house}）` : name
    usedNames.add(businessName)
    return {
      id,
      custNo: `C${id}`,
      businessName,
      realName,
      mobile,
      phone: chance(0.3) ? `0571-8${between(1000000, 9999999)}` : '',
      email: '',
      idCard: '',
      account: mobile || `C${id}`,
      password: '123456',
      /** 1 active, 2 disabled, 3 awaiting activation. */
      status: pick([1, 1, 1, 1, 1, 1, 1, 1, 2, 3]),
      /** 1 wholesale, 2 chain. */
      custType,
      /** 1 self-registered, 2 entered by hand, 3 batch import, 4 offline import. */
      origin: between(1, 4),
      /** 1 on delivery, 2 online, 3 from the prepaid balance. */
      payWays: pick([[1, 2], [1, 2, 3], [1]]),
      levelId: pick(levels).id,
      regionId: areas.indexOf(`${district.name}${street}片区`) + 541,
      typeId: between(261, 267),
      deptId: salesman.deptId,
      salesmanId: salesman.id,
      warehouseId: pick([201, 201, 202, 203]),
      storeNo: custType === 2 ? `0${between(1, 7)}` : '',
      routeId: pick(district.routeIds),
      paymentDays: pick([0, 0, 7, 30, 60]),
      creditAmount: pick([0, 5000, 20000, 100000]),
      balance: chance(0.2) ? between(100, 5000) : 0,
      isAllowLogin: true,
      positioningAddress: `浙江省杭州市${district.name}${detailAddr}`,
      /** Longitude, comma, latitude; empty if unknown. */
      positioningLongitudeAndLatitude: chance(0.85)
        ? district.centre.map((degree) => (degree + between(-250, 250) / 10000).toFixed(6)).join(',')
        : '',
      gmtCreate: timeOnDay(between(100, 900), next()),
      addresses: chance(0.3) ? [address, secondAddress] : [address],
    }
  })
}

/** A customer without any data yet. `id` 0 stands for no region, route or type. */
export const newCustomer = (id: number): Customer => ({
  id,
  custNo: `C${id}`,
  businessName: '',
  realName: '',
  mobile: '',
  phone: '',
  email: '',
  idCard: '',
  account: '',
  password: '',
  status: 1,
  custType: 1,
  origin: 2,
  payWays: [1],
  levelId: 6,
  regionId: 0,
  typeId: 0,
  deptId: 0,
  salesmanId: 0,
  warehouseId: 0,
  storeNo: '',
  routeId: 0,
  paymentDays: 0,
  creditAmount: 0,
  balance: 0,
  isAllowLogin: true,
  positioningAddress: '',
  positioningLongitudeAndLatitude: '',
  gmtCreate: formatTime(),
  addresses: [],
})

/** The delivery address of a customer who hasn't entered any. */
export const homeAddress = ({ id, realName, mobile, positioningAddress }: Customer): Address => ({
  id: id * 10,
  name: realName,
  phone: mobile,
  addr: '',
  detailAddr: positioningAddress,
  isDefault: true,
})
export type Customer = ReturnType<typeof createCustomers>[number]
export type Address = Customer['addresses'][number]
