/** Addresses and places from the map service, and links to the map app. All positions are in GCJ-02. */
import { AppLauncher } from '@capacitor/app-launcher'
import { openLink } from './apps'
import { isIOS, isNative } from './device'
import type { Point } from './position'

/** Fails after five seconds: an address is optional, so it isn't worth a longer wait. */
async function queryMap(path: string, params: Record<string, string>) {
  const query = new URLSearchParams({ ...params, key: import.meta.env.VITE_MAP_KEY })
  const response = fetch(`${import.meta.env.VITE_MAP_SERVICE}${path}?${query}`).then((reply) => reply.json())
  const timeout = new Promise<never>((_, reject) => setTimeout(() => reject(new Error('timeout')), 5000))
  return Promise.race([response, timeout])
}

/** Returns the address of a position and the name of the nearest place. Both are empty if the request fails. */
export async function addressOf({ latitude, longitude }: Point) {
  try {
    const { result } = await queryMap('/ws/geocoder/v1/', { location: `${latitude},${longitude}`, get_poi: '1' })
    const { province, city, street, street_number: number } = result.address_component
    const placeName: string = result.pois?.[0]?.title ?? ''
    return { text: [province, city, street, number.replace(street, ''), placeName].join(''), placeName }
  } catch {
    return { text: '', placeName: '' }
  }
}

/** A search result of the map service. */
export interface Place {
  id: string
  title: string
  category: string
  address: string
  tel?: string
  location: { lat: number; lng: number }
  /** In metres, from the centre of the search. */
  _distance: number
}

/** Finds places around a position, the nearest first, ten per page. `radius` is in metres, `count` the total. */
export async function findPlaces(keyword: string, { latitude, longitude }: Point, radius: number, page: number) {
  const { data, count } = await queryMap('/ws/place/v1/search', {
    keyword,
    boundary: `nearby(${latitude},${longitude},${radius},0)`,
    orderby: '_distance',
    page_size: '10',
    page_index: String(page),
  })
  if (!data) throw new Error('no places from the map service')
  return { data, count } as { data: Place[]; count: number }
}

type Spot = { [axis in keyof Point]?: number | string } & { name: string }

const toUrl = (address: string, params: Record<string, string | number | undefined>) =>
  `${address}?${new URLSearchParams(params as Record<string, string>)}`.replace(/\+/g, '%20')

/** Shows a place in the map app, or on the website if the app isn't installed. */
export const showPlace = ({ latitude, longitude }: Omit<Spot, 'name'>, name: string) =>
  openLink(
    toUrl('https://uri.amap.com/marker', {
      position: `${longitude},${latitude}`,
      name,
      coordinate: 'gaode',
      callnative: 1,
    }),
  )

/** Package name of the map app on Android. */
export const mapApp = 'com.autonavi.minimap'

/** Opens a route in the map app. Returns false if it isn't installed. A browser opens the website. */
export async function navigate(from: Spot, to: Spot) {
  if (!isNative) {
    const [start, end] = [from, to].map(({ longitude, latitude, name }) => `${longitude},${latitude},${name}`)
    await openLink(toUrl('https://uri.amap.com/navigation', { from: start, to: end, mode: 'car' }))
    return true
  }
  const { value: isInstalled } = await AppLauncher.canOpenUrl({ url: isIOS ? 'iosamap://' : mapApp })
  if (isInstalled) {
    const route = {
      sourceApplication: 'Velmora',
      sid: 'A',
      slat: from.latitude,
      slon: from.longitude,
      sname: from.name,
      did: 'B',
      dlat: to.latitude,
      dlon: to.longitude,
      dname: to.name,
      dev: 0,
      t: 0,
    }
    await openLink(toUrl(isIOS ? 'iosamap://path' : 'amapuri://route/plan/', route))
  }
  return isInstalled
}
