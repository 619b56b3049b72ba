import { createContext, type ReactNode } from 'react'

/** The choice between the measures of a trend, which its card shows under the title. */
export const TrendCardControlsContext = createContext<ReactNode>(null)
