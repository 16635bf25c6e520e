/** The map vendor's services and app. All positions here are in GCJ-02. */
import { AppLauncher } from '@capacitor/app-launcher'
import { openLink } from './apps'
import { isIOS, isNative } from './device'
import type { Point } from './position'

/** Gives up after a few seconds: an address is nice to have, and not worth a wait. */
async function askVendor(path: string, params: Record<string, string>) {
  const query = new URLSearchParams({ ...params, key: import.meta.env.VITE_MAP_KEY })
  const answer = fetch(`${import.meta.env.VITE_MAP_SERVICE}${path}?${query}`).then((response) => response.json())
  const tooLate = new Promise<never>((_, reject) => setTimeout(() => reject(new Error('timeout')), 5000))
  return Promise.race([answer, tooLate])
}

/** The address of a position, and the name of the nearest place there; both empty when the vendor knows none. */
export async function addressOf({ latitude, longitude }: Point) {
  try {
    const { result } = await askVendor('/ws/geocoder/v1/', { location: `${latitude},${longitude}`, get_poi: '1' })
    const { province, city, street, street_number: number } = result.address_component
    const placeName: string = result.pois?.[0]?.title ?? ''
    return { text: [province, city, street, number.replace(street, ''), placeName].join(''), placeName }
  } catch {
    return { text: '', placeName: '' }
  }
}

/** A place as the vendor's search returns it. */
export interface Place {
  id: string
  title: string
  category: string
  address: string
  tel?: string
  location: { lat: number; lng: number }
  /** Metres from the centre of the search. */
  _distance: number
}

/** Places around a position, the nearest first, ten a page; `count` is the number of all. */
export async function findPlaces(keyword: string, { latitude, longitude }: Point, radius: number, page: number) {
  const { data, count } = await askVendor('/ws/place/v1/search', {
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

const link = (address: string, values: Record<string, string | number | undefined>) =>
  `${address}?${new URLSearchParams(values as Record<string, string>)}`.replace(/\+/g, '%20')

/** Shows a place in the map app, or on the vendor's page where the phone lacks the app. */
export const showPlace = ({ latitude, longitude }: Omit<Spot, 'name'>, name: string) =>
  openLink(
    link('https://uri.amap.com/marker', {
      position: `${longitude},${latitude}`,
      name,
      coordinate: 'gaode',
      callnative: 1,
    }),
  )

/** The app that routes are handed to. */
export const mapApp = 'com.autonavi.minimap'

/** Hands a route to the map app; false when the phone lacks it. A browser opens the vendor's page. */
export async function navigate(from: Spot, to: Spot) {
  if (!isNative) {
    const [start, end] = [from, to].map(({ longitude, latitude, name }) => `${longitude},${latitude},${name}`)
    await openLink(link('https://uri.amap.com/navigation', { from: start, to: end, mode: 'car' }))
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
    await openLink(link(isIOS ? 'iosamap://path' : 'amapuri://route/plan/', route))
  }
  return isInstalled
}
