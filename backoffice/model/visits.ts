import type { Person } from './company.ts'
import type { Customer } from './customers.ts'
import { picture } from './pictures.ts'
import { createRandom } from './random.ts'
import { timeOnDay } from './time.ts'

const notes = [
  '介绍了新到的饮料，客户同意先进两箱试卖。',
  '货架缺货较多，下周一前补齐。老板反映上次送货晚了一个小时，希望早上九点以前送到。',
  '收回上月欠款，余款月底结清。',
  '竞品在做促销，建议跟进特价。',
  '',
]

export interface Visit {
  id: number
  /** 1 draft, 2 published. */
  status: 1 | 2
  userId: number
  sysUserId: number
  visitContent: string
  visitRecordImageList: { id: number; imageUrl: string }[]
  positioningAddress: string
  /** Longitude, hyphen, latitude. */
  positioningLongitudeAndLatitude: string
  isAddCustomerAddress: 0 | 1
  gmtVisit: string
}

/** Newest first. */
export function createVisits(customers: Customer[], salesmen: Person[]) {
  const { next, chance, pick } = createRandom(37)
  const times = Array.from({ length: 45 }, (_, index) => timeOnDay(Math.floor(index / 3), next()))
    .sort()
    .reverse()
  return times.map((gmtVisit, index): Visit => {
    const customer = pick(customers)
    const drawings = [picture('box', '#6196ff'), picture('bottle', '#3bb39b'), picture('bag', '#f0a04b')]
    return {
      id: 3900 - index,
      status: chance(0.25) ? 1 : 2,
      userId: customer.id,
      sysUserId: pick(salesmen).id,
      visitContent: pick(notes),
      visitRecordImageList: drawings
        .slice(pick([0, 1, 2, 3]))
        .map((imageUrl, pictureIndex) => ({ id: 4001 + index * 3 + pictureIndex, imageUrl })),
      positioningAddress: customer.positioningAddress,
      positioningLongitudeAndLatitude: customer.positioningLongitudeAndLatitude.replace(',', '-'),
      isAddCustomerAddress: 0,
      gmtVisit,
    }
  })
}
