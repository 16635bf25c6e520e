import type { Point } from './position'

/** The address of a place as the map vendor knows it; empty without an answer. */
export async function addressOf({ longitude, latitude }: Point): Promise<string> {
  const { VITE_MAP_SERVICE: host, VITE_MAP_KEY: key } = import.meta.env
  const query = new URLSearchParams({ key, location: `${longitude},${latitude}` })
  try {
    const answer = await (await fetch(`${host}/v3/geocode/regeo?${query}`)).json()
    return answer.regeocode?.formatted_address ?? ''
  } catch {
    return ''
  }
}

export function showPlace(place: { latitude?: number | string; longitude?: number | string }, name: string) {
  void place
  void name
}
