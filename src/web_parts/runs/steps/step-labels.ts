/*
 * Turns a step into the short line that a person reads. The step's type picks the route: tool
 * steps are worded from the tool's name and payload, skipped steps and repeated model calls have
 * wording of their own, and the rest take the label of their type. A call with its result goes
 * through the same wording, unless the result shows that the call was held or refused. Payloads
 * that can't be read lead to a general label, not to an error.
 */
import { type Payload, parsePayload, type RunEvent, textIn } from './run-event'
import { presentationFor, UNINFORMATIVE_LABEL } from './step-presentation'

const STEP_COPY = {
  retryingAfterTimeout: 'Retrying after a timeout…',
  retrying: 'Retrying…',
  skipped: (name: string) => `${name} step skipped`,
  scanning: (name: string) => `Scanning ${name}`,
  yourWorkspace: 'your workspace',
  openingPlaybook: (name: string | null) => (name ? `Opening the ${name} playbook` : 'Opening a playbook'),
  playbookRefused: (name: string | null) =>
    name ? `Could not open the ${name} playbook` : 'Could not open a playbook',
  heldForCheck: 'Held for a person to check',
}

/** The words of tool names that are verbs, by what they are shown as. The first row that matches wins. */
const VERBS: readonly (readonly [shown: string, words: readonly string[]])[] = [
  ['Searching', ['search', 'find']],
  ['Reading', ['get', 'list', 'read', 'fetch']],
  ['Adding', ['create', 'add']],
  ['Updating', ['update', 'edit', 'change']],
  ['Moving', ['move']],
  ['Archiving', ['archive']],
  ['Removing', ['delete', 'remove']],
  ['Sending', ['send', 'post']],
]
const VERB_WORDS = new Set(VERBS.flatMap(([, words]) => words))

const PLAYBOOK_TOOL = 'run_skill'
const PLAYBOOK_OPEN_REFUSALS = new Set(['skill_not_found', 'skill_not_allowed', 'skill_disabled'])
const REFUSAL_STAMP_FIELDS = ['reason', 'refusal', 'error']
const HELD_FOR_CHECK_REASON = 'held_for_check'

/** These name the list or board that they scan. The coarse ones only name where the import comes from. */
const IMPORTER_ENTITY_TOOLS = new Set(['import_scan_list', 'import_scan_board'])
const IMPORTER_COARSE_TOOLS = new Set(['import_scan_workspace'])

export function humanStepLabel({ type, payload: text }: RunEvent): string {
  const payload = parsePayload(text)
  if (type === 'tool_call' || type === 'tool_result') return toolLabel(payload)
  if (type === 'step_skipped') return skippedStepLabel(payload)
  if (type === 'model_call' && payload?.outcome === 'timeout_retry') return STEP_COPY.retryingAfterTimeout
  if (type === 'model_call' && payload?.outcome === 'retry') return STEP_COPY.retrying
  return presentationFor(type).label
}

/** The label of a tool call, corrected by what came of it. */
export function completedStepLabel(call: RunEvent, result: RunEvent | null): string {
  const asked = parsePayload(call.payload)
  const answered = parsePayload(result?.payload)
  // Tested before the refusal, so a held playbook reads as held even if its result also says `ok:
  // false`.
  if (asked && answered?.reason === HELD_FOR_CHECK_REASON) return STEP_COPY.heldForCheck
  const isRefused = asked?.tool === PLAYBOOK_TOOL && playbookOpenRefused(answered)
  return isRefused ? STEP_COPY.playbookRefused(textIn(asked, 'skill')) : humanStepLabel(call)
}

function toolLabel(payload: Payload | null): string {
  const tool = textIn(payload, 'tool')
  if (!tool) return UNINFORMATIVE_LABEL
  const scanning = importerStepLabel(tool, payload)
  if (scanning) return scanning
  if (tool === PLAYBOOK_TOOL) return STEP_COPY.openingPlaybook(textIn(payload, 'skill'))

  // The order of the rows decides, not that of the words: "add_search_filter" becomes "Searching
  // filter".
  const [verb] = VERBS.find(([, words]) => tool.split('_').some((word) => words.includes(word))) ?? []
  const noun = toolNoun(tool)
  // Needs both parts. "list_open_tasks" gives "Reading tasks", but "get_list" is all verbs, has no
  // noun and stays uninformative.
  return verb && noun ? `${verb} ${noun}` : UNINFORMATIVE_LABEL
}

function importerStepLabel(tool: string, payload: Payload | null): string | null {
  const scansEntity = IMPORTER_ENTITY_TOOLS.has(tool)
  if (!scansEntity && !IMPORTER_COARSE_TOOLS.has(tool)) return null
  // A coarse tool's list or board is ignored even if its payload has one. A source such as
  // "old_board" is shown as "Old board".
  const entity = scansEntity ? (textIn(payload, 'list') ?? textIn(payload, 'board')) : null
  const source = textIn(payload, 'source')
    ?.replaceAll('_', ' ')
    .replace(/^./, (first) => first.toUpperCase())
  return STEP_COPY.scanning(entity ?? source ?? STEP_COPY.yourWorkspace)
}

/**
 * The last word that is no verb, or an empty string if there is none.
 */
const toolNoun = (tool: string) => tool.split('_').findLast((word) => !VERB_WORDS.has(word)) ?? ''

function skippedStepLabel(payload: Payload | null): string {
  const name = textIn(payload, 'displayName')
  return name ? STEP_COPY.skipped(name) : presentationFor('step_skipped').label
}

function playbookOpenRefused(result: Payload | null): boolean {
  if (result?.tool !== PLAYBOOK_TOOL) return false
  // A refusal code counts in whichever of the three fields it stands, even without an error
  // status.
  const isStamped = REFUSAL_STAMP_FIELDS.some((field) => PLAYBOOK_OPEN_REFUSALS.has(textIn(result, field) ?? ''))
  return result.status === 'error' || result.ok === false || isStamped
}
