import { SOURCE_REGISTRY } from '../registry/source-registry'

/** The sources whose payload has no column to total or to chart by. */
export const NON_CATEGORICAL_SOURCES: ReadonlySet<string> = new Set(
  Object.keys(SOURCE_REGISTRY).filter((source) => SOURCE_REGISTRY[source]?.payload === 'figure'),
)
