import { geoEqualEarth, geoPath } from 'd3-geo'
import { feature } from 'topojson-client'
import atlas from 'world-atlas/countries-110m.json'
import { isRecord } from '../../contract/bound-answer'

export const GEO_MAP_WIDTH = 800
export const GEO_MAP_HEIGHT = 400

type Topology = Parameters<typeof feature>[0]

export interface WorldOutline {
  /** The country's number in ISO 3166-1, as three digits. A few shapes have none. */
  readonly id: string | null
  readonly d: string
}

let outlines: readonly WorldOutline[] | null = null

/** All countries, projected once for every map. That takes a while: call it after the map's place was painted. */
export function worldOutlines(): readonly WorldOutline[] {
  outlines ??= projectCountries()
  return outlines
}

function projectCountries(): readonly WorldOutline[] {
  const topology: unknown = atlas
  if (!isCountriesTopology(topology)) throw new Error('The built-in atlas is not a countries topology.')
  const { countries = '' } = topology.objects
  const shapes = feature(topology, countries)
  const path = geoPath(geoEqualEarth().fitSize([GEO_MAP_WIDTH, GEO_MAP_HEIGHT], shapes)).digits(1)
  return ('features' in shapes ? shapes.features : [shapes]).flatMap((country) => {
    const d = path(country)
    return d ? [{ id: typeof country.id === 'string' ? country.id : null, d }] : []
  })
}

function isCountriesTopology(value: unknown): value is Topology {
  return isRecord(value) && isRecord(value.objects) && isRecord(value.objects.countries) && Array.isArray(value.arcs)
}
