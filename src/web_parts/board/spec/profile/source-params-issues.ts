/*
 * Checks the params of one entry in two passes: a search for figures written straight into them,
 * then the source's own schema. The first pass also covers unknown sources and skips live ones;
 * the second runs only on request and for a known source.
 */
import { isRecord } from '../../contract/bound-answer'
import { quotedList } from '../../data/datasets/dataset-cells'
import { sourceEntryOf } from '../../data/registry/source-registry'

type Params = Readonly<Record<string, unknown>>
/** `path` has one text for each step inside the params. */
export type ParamsIssue = { readonly path: readonly string[]; readonly message: string }

/**
 * Caps the schema's issues only. A refusal of inline data comes on top, so six is the most
 * returned.
 */
const MAX_PARAMS_ISSUES_REPORTED = 5
const INLINE_DATA_REFUSAL =
  'params name what to read and never hold figures — publish the figures as a dataset, and name that'

/** What a source refuses about the params of an entry. */
export function sourceParamsIssues(
  source: string,
  params: Params | undefined,
  { validateSchema }: { readonly validateSchema: boolean },
): ParamsIssue[] {
  const entry = sourceEntryOf(source)
  const inline = params && entry?.origin !== 'live' ? inlineDataPath(params) : null
  const issues: ParamsIssue[] = inline ? [{ path: inline, message: INLINE_DATA_REFUSAL }] : []
  if (!validateSchema || !entry) return issues
  if (entry.takesNoParams && Object.keys(params ?? {}).length > 0) {
    return [...issues, { path: [], message: `source "${source}" takes no params` }]
  }
  const found = entry.paramsSchema?.safeParse(params ?? {})?.error?.issues ?? []
  const refused = found.flatMap((issue): ParamsIssue[] => {
    // For `{ rows: { list: [1, 2] } }` the inline path starts with "rows", so the schema's
    // complaint about an unknown "rows" is left out as a repeat.
    const message = issue.code === 'unrecognized_keys' ? unrecognised(issue.keys, inline?.[0]) : issue.message
    if (message === null) return []
    return [{ path: issue.path.map(String), message: `invalid params for source "${source}" — ${message}` }]
  })
  return [...issues, ...refused.slice(0, MAX_PARAMS_ISSUES_REPORTED)]
}

/** Nothing when the only such key has been refused already. */
function unrecognised(keys: readonly string[], refusedKey: string | undefined): string | null {
  const others = keys.filter((key) => key !== refusedKey)
  if (others.length === 0) return null
  return `Unrecognized key${others.length > 1 ? 's' : ''}: ${quotedList(others)}`
}

/** Where params hold figures: the first list of numbers or records. */
function inlineDataPath(value: unknown, path: readonly string[] = []): readonly string[] | null {
  if (Array.isArray(value)) {
    // One number, record or nested list among the items is enough. `[1, 2]` is data, while `['a']`
    // and an empty list are not.
    const isData = value.some((each) => typeof each === 'number' || (typeof each === 'object' && each !== null))
    return isData ? path : null
  }
  if (!isRecord(value)) return null
  // Goes depth first in key order and stops at the first find, so later lists go unreported.
  for (const [key, inner] of Object.entries(value)) {
    const found = inlineDataPath(inner, [...path, key])
    if (found) return found
  }
  return null
}
