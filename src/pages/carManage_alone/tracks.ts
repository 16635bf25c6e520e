/** Where drivers have been. */
import type { Mark } from '@/components/map'
import type * as icons from '@/shell/icons'
import { userInfo } from '@/store/user'
import { type Period, phrase, wholeDays } from '@/utils/util'
import type { Driver } from './drivers'

/** Both the map and the timeline of a track are asked for with this. */
export const trackOf = ({ sysUserId }: Driver, days: Period) => ({
  companyId: userInfo().companyId,
  sysUserId,
  ...wholeDays(days),
})

export interface TrackPoint {
  positioningLongitudeAndLatitude?: string
  positioningAddress?: string
  routeTrackType: number
}

type Icon = keyof typeof icons
/** How a place looks on the map, by the code of its kind. Most are mere positions. */
export const looks: Record<number, Pick<Mark, 'icon' | 'small'>> = {
  1: { icon: 'trackVisit' },
  2: { small: true },
  3: { icon: 'stay' },
  4: { icon: 'offline' },
}

export interface TrackEntry {
  routeTrackType: number
  dateStr?: string
  dateIntervalStr?: string
  userName?: string
  detail?: string
  hour?: number
  minute?: number
}

/** What a timeline says of each kind of entry, by codes of its own. */
export const entryKinds: Record<number, { icon: Icon; lines(entry: TrackEntry): string[] }> = {
  1: { icon: 'shiftStart', lines: ({ dateStr }) => [phrase`${dateStr}当班开始`] },
  2: { icon: 'shiftEnd', lines: ({ dateStr }) => [phrase`${dateStr}下班`] },
  3: {
    icon: 'trackVisit',
    lines: ({ dateIntervalStr, userName, detail }) => [
      phrase`拜访时间：${dateIntervalStr}`,
      phrase`拜访客户：${userName}`,
      phrase`客户地址：${detail}`,
    ],
  },
  4: { icon: 'position', lines: ({ detail }) => [phrase`时刻位置：${detail}`] },
  5: {
    icon: 'stay',
    lines: ({ dateIntervalStr, detail }) => [phrase`${dateIntervalStr}停留`, phrase`停留位置：${detail}`],
  },
  6: {
    icon: 'offline',
    lines: ({ dateIntervalStr, hour, minute }) => [phrase`${dateIntervalStr}离线${hour}小时${minute}分钟`],
  },
}
