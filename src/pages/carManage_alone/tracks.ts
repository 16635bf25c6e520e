/** Tracks of drivers, for the map and the timeline. */
import type { Mark } from '@/components/map'
import type * as icons from '@/shell/icons'
import { userInfo } from '@/store/user'
import { type Period, wholeDays } from '@/utils/dates'
import { phrase } from '@/utils/text'
import type { Driver } from './drivers'

/** Request parameters for a track, on the map as well as in the timeline. */
export const toTrackParams = ({ sysUserId }: Driver, days: Period) => ({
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
/** Markers on the map, by `routeTrackType`. Most entries are plain positions (2). */
export const markerStyles: Record<number, Pick<Mark, 'icon' | 'small'>> = {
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

/** Icon and text of timeline entries, by `routeTrackType`. The codes differ from the map's. */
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
