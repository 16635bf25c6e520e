/** Stand-in for the map services: addresses, 25 places around a position, and routes. */
const streets = ['江南大道', '滨盛路', '长河路', '江陵路', '江晖路']

const placesAround = (latitude: number, longitude: number, keyword: string) =>
  Array.from({ length: 25 }, (_, index) => {
    const distance = 60 + index * 37
    return {
      id: `place${index + 1}`,
      title: `${keyword}（${streets[index % 5]}${index + 1}号店）`,
      category: `购物:${keyword}`,
      address: `浙江省杭州市滨江区${streets[index % 5]}${index + 1}号`,
      tel: index % 4 ? `0571-8655${1000 + index}` : '',
      location: {
        lat: latitude + (distance / 111_000) * Math.sin(index * 2.4),
        lng: longitude + (distance / 103_000) * Math.cos(index * 2.4),
      },
      _distance: distance,
    }
  })

/** A route through all places, with one turn between each two, at 30 km/h. */
function routeThrough(places: string[]) {
  const steps = places.slice(1).flatMap((end, index) => {
    const [from, to] = [places[index], end].map((place) => place.split(',').map(Number))
    const corner = [to[0], from[1]]
    return [
      { points: [from, corner], metres: Math.abs(to[0] - from[0]) * 96_000, action: '右转' },
      { points: [corner, to], metres: Math.abs(to[1] - from[1]) * 111_000, action: index % 2 ? '左转' : [] },
    ]
  })
  return steps.map(({ points, metres, action }, index) => ({
    instruction: `沿${streets[index % 5]}行驶${metres.toFixed(0)}米${action}`,
    distance: metres.toFixed(0),
    duration: (metres / 8.3).toFixed(0),
    action,
    polyline: points.join(';'),
  }))
}

export const mapServices: Record<string, (query: URLSearchParams) => object> = {
  '/ws/geocoder/v1/': () => ({
    result: {
      address_component: { province: '浙江省', city: '杭州市', street: '江南大道', street_number: '江南大道16号' },
      pois: [{ title: '滨江大厦' }],
    },
  }),
  '/ws/place/v1/search': (query) => {
    const [latitude, longitude, radius] = query
      .get('boundary')!
      .match(/[\d.-]+/g)!
      .map(Number)
    const matches = placesAround(latitude, longitude, query.get('keyword')!).filter(
      ({ _distance }) => _distance <= radius,
    )
    const end = Number(query.get('page_index')) * Number(query.get('page_size'))
    return { count: matches.length, data: matches.slice(end - Number(query.get('page_size')), end) }
  },
  '/v3/direction/driving'(query) {
    const places = [query.get('origin')!, ...(query.get('waypoints')?.split(';') ?? []), query.get('destination')!]
    if (places.length > 18) return { status: '0', info: 'INVALID_PARAMS' }
    return { status: '1', info: 'OK', route: { paths: [{ steps: routeThrough(places) }] } }
  },
}
