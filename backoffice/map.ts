/** The map vendor's services: an address for every position, and 25 places around it for every keyword. */
const streets = ['科技南路', '学府路', '创业路', '海德三道', '南海大道']

const placesAround = (latitude: number, longitude: number, keyword: string) =>
  Array.from({ length: 25 }, (_, index) => {
    const distance = 60 + index * 37
    return {
      id: `place${index + 1}`,
      title: `${keyword}（${streets[index % 5]}${index + 1}号店）`,
      category: `购物:${keyword}`,
      address: `广东省深圳市南山区${streets[index % 5]}${index + 1}号`,
      tel: index % 4 ? `0755-2655${1000 + index}` : '',
      location: {
        lat: latitude + (distance / 111_000) * Math.sin(index * 2.4),
        lng: longitude + (distance / 103_000) * Math.cos(index * 2.4),
      },
      _distance: distance,
    }
  })

export const mapServices: Record<string, (query: URLSearchParams) => object> = {
  '/ws/geocoder/v1/': () => ({
    result: {
      address_component: { province: '广东省', city: '深圳市', street: '科技南路', street_number: '科技南路16号' },
      pois: [{ title: '粤海大厦' }],
    },
  }),
  '/ws/place/v1/search': (query) => {
    const [latitude, longitude, radius] = query
      .get('boundary')!
      .match(/[\d.-]+/g)!
      .map(Number)
    const found = placesAround(latitude, longitude, query.get('keyword')!).filter(
      ({ _distance }) => _distance <= radius,
    )
    const end = Number(query.get('page_index')) * Number(query.get('page_size'))
    return { count: found.length, data: found.slice(end - Number(query.get('page_size')), end) }
  },
}
