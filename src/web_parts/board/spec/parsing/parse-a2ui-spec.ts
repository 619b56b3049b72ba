/*
 * Turns an unknown value into a typed board specification, or into one text that joins the issues
 * found. Two early checks look at component names and source entries, then comes the schema for
 * the whole shape, then the rules for tree, pages and profile. On success the given object itself
 * is returned, not a copy, so its keys and their order are kept.
 */
import type { z } from 'zod'
import { isRecord } from '../../contract/bound-answer'
import type { A2uiSpecIssue } from '../../contract/surface-spec'
import { A2UI_COMPONENT_NAMES, isA2uiComponentName } from '../catalogue/catalogue'
import type { A2uiSurface } from '../catalogue/component-schema'
import { validateProfile } from '../profile/validate-profile'
import { validatePages } from './page-rules'
import {
  A2UI_MAX_SOURCE_ENTRIES,
  a2uiDerivedDescriptorSchema,
  a2uiSourceLeafSchema,
  a2uiSurfaceSpecSchema,
} from './surface-schema'
import { validateTree } from './tree-rules'

export type ParsedSpec =
  { readonly ok: true; readonly spec: A2uiSurface } | { readonly ok: false; readonly error: string }

/**
 * Reads a board's specification. The first stage that finds something ends it, so that an author mends the coarse
 * faults first.
 */
export function parseA2uiSpec(value: unknown): ParsedSpec {
  // These run before the schema and have to cope with a value of any shape.
  const early = firstIssues([() => unknownComponentIssues(value), () => sourceEntryIssues(value)])
  if (early) return refused(early)
  const shape = a2uiSurfaceSpecSchema.safeParse(value)
  if (!shape.success) return refused(shape.error.issues.map((issue) => issueAt([], issue)))
  // The schema's own copy has its keys in another order, and lacks one that is called "__proto__".
  const spec = value as A2uiSurface
  // The order matters: the page rules walk down from parent to child, so the tree is checked
  // before them.
  const late = firstIssues([
    () => validateTree(spec.components),
    () => validatePages(spec),
    () => validateProfile(spec),
  ])
  return late ? refused(late) : { ok: true, spec }
}

/**
 * A function and not a list, so that a stage does no work once an earlier one has found something.
 */
type Stage = () => readonly A2uiSpecIssue[]

function firstIssues(stages: readonly Stage[]): readonly A2uiSpecIssue[] | null {
  for (const stage of stages) {
    const issues = stage()
    if (issues.length > 0) return issues
  }
  return null
}

function refused(issues: readonly A2uiSpecIssue[]): ParsedSpec {
  return { ok: false, error: formatIssues(issues) }
}

function formatIssues(issues: readonly A2uiSpecIssue[]): string {
  return issues.map(({ path, message }) => `${path || '(root)'}: ${message}`).join('; ')
}

/**
 * `before` completes the path when only a part of the value was parsed: `derive.op` within entry
 * "x" becomes "dataModel.sources.x.derive.op".
 */
function issueAt(before: readonly string[], { path, message }: z.core.$ZodIssue): A2uiSpecIssue {
  return { path: [...before, ...path.map(String)].join('.'), message }
}

function unknownComponentIssues(value: unknown): readonly A2uiSpecIssue[] {
  if (!isRecord(value) || !Array.isArray(value.components)) return []
  return value.components.flatMap((component: unknown, position) => {
    const name = isRecord(component) ? component.component : undefined
    // A component without a readable name is passed over here and left to the schema.
    if (typeof name !== 'string' || isA2uiComponentName(name)) return []
    const message = `unknown component "${name}" — the catalog is closed; allowed: ${A2UI_COMPONENT_NAMES.join(', ')}`
    return [{ path: `components.${position}.component`, message }]
  })
}

function sourceEntryIssues(value: unknown): readonly A2uiSpecIssue[] {
  if (!isRecord(value) || !isRecord(value.dataModel) || !isRecord(value.dataModel.sources)) return []
  const entries = Object.entries(value.dataModel.sources)
  // With too many entries none is read singly, and parsing moves on to the schema.
  if (entries.length > A2UI_MAX_SOURCE_ENTRIES) return []
  return entries.flatMap(([key, entry]) => {
    // An own `derive` key settles which schema reads the entry, so the issues concern that form
    // alone.
    const isDerived = isRecord(entry) && Object.hasOwn(entry, 'derive')
    const read = (isDerived ? a2uiDerivedDescriptorSchema : a2uiSourceLeafSchema).safeParse(entry)
    return read.error?.issues.map((issue) => issueAt(['dataModel', 'sources', key], issue)) ?? []
  })
}
