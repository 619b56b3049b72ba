/*
 * Draws a board's map from a module that is imported on demand, with a loading card as its
 * fallback. The same bound data also goes into a table view, which carries the node's id and is
 * passed to the map ready-made.
 */
import { lazyComponent } from '../../../../renderer/shared/layout/lazy-component'
import type { BoundViewProps } from '../../spec/board-view'
import { DataView } from '../../views/data-view'
import { ChartLoading } from '../card/chart-loading'

const GeoMapView = lazyComponent(async () => (await import('../maps/geo-map')).GeoMapView)

const GEO_MAP_LOADING_HEIGHT = 320

export function BoardGeoMap({ node, title, source, params, data }: BoundViewProps<'GeoMap'>) {
  return (
    <GeoMapView
      title={title}
      source={source}
      data={data}
      metric={node.metric}
      table={<DataView kind="table" title={title} source={source} params={params} data={data} tableId={node.id} />}
      fallback={<GeoMapLoading />}
    />
  )
}

function GeoMapLoading() {
  return <ChartLoading label="Loading map" bodyLabel="Loading map data" height={GEO_MAP_LOADING_HEIGHT} />
}
