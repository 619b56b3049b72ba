/*
 * Reads the proposals and confirmed entries, and posts the user's actions on them. `act` marks a
 * key busy and calls `send`, which turns each handled outcome into null or a `Failure`; `act` then
 * shows a failure and reads again if asked. A good answer carries the whole payload and replaces
 * the data held by the stamped read. A counter shared by all actions detects overlapping ones, and
 * these end in a fresh read instead.
 */
import { useRef, useState } from 'react'
import { z } from 'zod'
import { withSubject } from '../../../../renderer/shared/navigation/late-notes'
import { useIsMounted } from '../../../../renderer/shared/use-is-mounted'
import { NOT_KNOWN } from '../../../../renderer/shared/writes/settle'
import { useToast } from '../../../kit/overlays/toasts'
import { mayHaveLanded } from '../../../runtime/failures/describe-failure'
import { codeFrom, RequestFailure, serverMessageFrom } from '../../../runtime/failures/request-failure'
import { sendJson } from '../../../runtime/relay/request-ok'
import { BRAND_KIT_PATH } from '../brand-kit-api'
import { BRAND_KIT_PREFERENCE_ACTION_FAILED } from '../brand-kit-copy'
import { colorRoleSchema, hexSchema } from '../record/brand-kit-facts'
import { useStampedRead } from '../use-stamped-read'

const PREFERENCES_PATH = `${BRAND_KIT_PATH}/preferences`
const READ_FAILED_CODE = 'read_failed'
const KIT_CHANGED_CODE = 'kit_changed'

const BRAND_KIT_PREFERENCES_REFRESH_FAILED = "Couldn't refresh the preferences. They may be out of date."
const BRAND_KIT_PREFERENCES_READ_MALFORMED = "The preferences couldn't be read."
const BRAND_KIT_PREFERENCES_NO_LONGER_ALLOWED = 'You can no longer change these preferences.'
const ACTION_DONE_TOAST = {
  confirm: 'Preference confirmed.',
  'confirm-color': 'Color changed.',
  dismiss: 'Proposal dismissed.',
  remove: 'Preference removed.',
}

const plainProposalSchema = z.object({ key: z.string(), sentence: z.string(), evidenceDeckCount: z.int() })
const colourProposalSchema = plainProposalSchema.extend({
  kitRole: colorRoleSchema,
  fromLabel: z.string().nullish(),
  fromColour: hexSchema,
  toColour: hexSchema,
})
const entrySchema = z.object({ key: z.string(), sentence: z.string(), confirmedAt: z.string().nullish() })
/**
 * The order inside the union matters. Zod takes the first schema that matches, and `z.object`
 * drops unknown keys, so with the plain schema first each colour proposal would lose its colours.
 * A proposal whose colour fields fail their checks comes out as a plain one.
 */
const payloadSchema = z.object({
  canManage: z.boolean(),
  proposals: z.union([colourProposalSchema, plainProposalSchema]).array(),
  preferences: z.object({ entries: entrySchema.array() }).nullish(),
})

type Payload = z.infer<typeof payloadSchema>
type Action = keyof typeof ACTION_DONE_TOAST
/**
 * `readAgain` is set where the server's state may differ from what is on screen.
 */
type Failure = { readonly message: string; readonly readAgain: boolean }
export type Proposal = Payload['proposals'][number]
export type ColourProposal = z.infer<typeof colourProposalSchema>
export type ConfirmedEntry = z.infer<typeof entrySchema>
export type ReporterPreferences = ReturnType<typeof useReporterPreferences>

/**
 * Stands in until a payload arrives and is also the result of a 403 read. Its `canManage: false`
 * keeps the section hidden in both cases.
 */
const EMPTY_PAYLOAD: Payload = { canManage: false, proposals: [], preferences: null }

/**
 * Testing for the key is enough, because parsing strips `toColour` from anything that matched only
 * the plain schema.
 */
export const isColourProposal = (proposal: Proposal): proposal is ColourProposal => 'toColour' in proposal

/** The habits that the reporter agent proposes as rules, and the rules that were confirmed. */
export function useReporterPreferences(onKitChanged?: () => void) {
  const { current, edit, isLoading, error, hasServerPayload, refetch } = useStampedRead(
    readPreferences,
    EMPTY_PAYLOAD,
    BRAND_KIT_PREFERENCES_REFRESH_FAILED,
  )
  const [busyKeys, setBusyKeys] = useState<readonly string[]>([])
  // A ref rather than state, because `send` compares it after an await and must see numbers taken
  // by later renders.
  const issuedActions = useRef(0)
  const { showToast } = useToast()
  const isMounted = useIsMounted()

  function failureOf(action: Action, { status, body }: RequestFailure): Failure {
    // The new read matters here: if it is answered with 403 too, the empty payload hides the whole
    // section.
    if (status === 401 || status === 403) return { message: BRAND_KIT_PREFERENCES_NO_LONGER_ALLOWED, readAgain: true }
    const code = codeFrom(body)
    // With either code the caller hears of a kit change although the action failed. Other actions
    // never trigger this.
    if (action === 'confirm-color' && (code === READ_FAILED_CODE || code === KIT_CHANGED_CODE)) onKitChanged?.()
    // A 409 leads to a new read, and so does a 500 whose body carries `read_failed`. A plain 500
    // leaves the list as it is.
    const readAgain = status === 404 || status === 409 || code === READ_FAILED_CODE
    return { message: serverMessageFrom(body) ?? BRAND_KIT_PREFERENCE_ACTION_FAILED, readAgain }
  }

  /** Null after a success. */
  async function send(action: Action, body: object): Promise<Failure | null> {
    const issued = ++issuedActions.current
    const response = await sendJson('POST', `${PREFERENCES_PATH}/${action}`, body).catch((error: unknown): Failure => {
      // A request that may have reached the server has an unknown outcome, so the list is read
      // again and, for a colour, the kit is reported as changed. One that surely didn't arrive
      // needs neither.
      const isUnknown = mayHaveLanded(error)
      if (isUnknown && action === 'confirm-color') onKitChanged?.()
      return { message: isUnknown ? NOT_KNOWN : BRAND_KIT_PREFERENCE_ACTION_FAILED, readAgain: isUnknown }
    })
    // A `Failure` has a `message` and a `Response` has none, so this tells the two apart.
    if ('message' in response) return response
    if (!response.ok) return failureOf(action, await RequestFailure.fromResponse(response))
    // Comes before the body is parsed: the success status alone means the colour changed, even if
    // the answer turns out unreadable.
    if (action === 'confirm-color') onKitChanged?.()
    // Invalid JSON becomes null, which fails the schema, so both kinds of bad body leave `payload`
    // undefined.
    const payload = payloadSchema.safeParse(await response.json().catch(() => null)).data
    if (!payload) return { message: BRAND_KIT_PREFERENCES_READ_MALFORMED, readAgain: true }
    showToast({ message: ACTION_DONE_TOAST[action], tone: 'success' })
    // Say A takes number 1 and B takes 2. If A answers first, 1 is not 2, so A raises the counter
    // to 3 and refetches; B then finds 3 instead of 2 and refetches as well.
    if (issued === issuedActions.current) {
      edit(() => payload)
      return null
    }
    // Actions overlapped, so no answer still on its way can be trusted to be the newest state.
    issuedActions.current += 1
    // Awaited, so the row stays busy until the fresh list is in.
    await refetch()
    return null
  }

  async function act(action: Action, key: string, extra?: object) {
    const entries = [...current.proposals, ...(current.preferences?.entries ?? [])]
    const sentence = entries.find((entry) => entry.key === key)?.sentence
    // Updater functions are used here and below because actions on different rows can overlap, and
    // each must add or drop its own key without undoing another's.
    setBusyKeys((keys) => [...keys, key])
    const failure = await send(action, { key, ...extra })
    if (failure) {
      const { message, readAgain } = failure
      // After the pane has closed, the row is no longer there to give context, so the toast is
      // given the preference's sentence as well.
      showToast({ message: isMounted.current ? message : withSubject(message, sentence), tone: 'error' })
      if (readAgain) void refetch()
    }
    setBusyKeys((keys) => keys.filter((busyKey) => busyKey !== key))
  }

  return {
    ...{ isLoading, error, hasServerPayload, refetch, busyKeys },
    canManage: current.canManage,
    proposals: current.proposals,
    confirmed: current.preferences?.entries ?? [],
    confirm: (key: string, fromColour?: string) =>
      fromColour ? act('confirm-color', key, { fromColour }) : act('confirm', key),
    dismiss: (key: string) => act('dismiss', key),
    remove: (key: string) => act('remove', key),
  }
}

/**
 * A 403 is an ordinary answer here, meaning that there is nothing to manage. Any other bad status,
 * invalid JSON or a payload of the wrong shape rejects and becomes the read's error.
 */
async function readPreferences(): Promise<Payload> {
  const response = await sendJson('GET', PREFERENCES_PATH)
  if (response.status === 403) return EMPTY_PAYLOAD
  if (!response.ok) throw new Error(`reporter preferences read failed with ${response.status}`)
  const payload = payloadSchema.safeParse(await response.json())
  if (!payload.success) throw new Error(BRAND_KIT_PREFERENCES_READ_MALFORMED)
  return payload.data
}
