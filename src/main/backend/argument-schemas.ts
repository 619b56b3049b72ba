import { type ZodType, z } from 'zod'
import type { DesktopApi } from '../../bridge/contract'

/** Stands in for a schema where the service validates the arguments itself. */
export const CHECKED_BY_SERVICE = 'checked-by-service'

export const idArgument = z.string().min(1).max(200)

/** One entry for each operation of the area that takes arguments. The schema describes the whole argument list. */
export type ArgumentSchemas<Area extends keyof DesktopApi> = {
  readonly [Name in keyof DesktopApi[Area] as WithArguments<Name, ArgumentsOf<DesktopApi[Area][Name]>>]:
    | ZodType<ArgumentsOf<DesktopApi[Area][Name]>>
    | typeof CHECKED_BY_SERVICE
}

type ArgumentsOf<Run> = Run extends (...args: infer Args) => unknown ? Args : never
type WithArguments<Name, Args> = Name extends `on${Capitalize<string>}` ? never : Args extends [] ? never : Name
