/*
 * Keeps the text of a board's fields and the state of each button's press, and hands both to the
 * controls through context. Values start from `dataModel.form`, turned into strings, and keep what
 * they hold when a changed specification arrives. A press takes all values of the moment, posts
 * them with the action's id, and moves that button from submitting to submitted or failed. Reasons
 * that forbid typing or pressing are worked out here, and the matching function is then left out
 * of the context.
 */
import { type ReactNode, useEffect, useMemo, useRef, useState } from 'react'
import { markKeptActionRowsWhenSettled } from '../../../kit/kept-action-rows'
import { useBoardFetch } from '../../contract/board-fetch'
import { isRecord } from '../../contract/bound-answer'
import type { A2uiSurface } from '../../spec/catalogue/component-schema'
import { A2UI_ACTIONS_URL, A2UI_SUBMIT_ACTION_NAME, buildA2uiActionMessage, refusalMessage } from './action-message'
import { type A2uiForm, A2uiFormContext, IDLE, type Submission } from './form-context'
import {
  A2UI_NO_SUBMIT_REASON,
  A2UI_READ_ONLY_REASON,
  A2UI_SENDING_REASON,
  A2UI_SUBMIT_FAILED_MESSAGE,
  A2UI_VIEW_MODE_REASON,
} from './form-copy'

type A2uiFormProviderProps = {
  readonly spec: A2uiSurface
  readonly readOnly?: boolean
  /** The owner looks at the board as others see it. */
  readonly viewMode?: boolean
  readonly children: ReactNode
}

type Values = Readonly<Record<string, string>>

/** Holds what is typed into the fields of a board, and sends it with the action of a pressed button. */
export function A2uiFormProvider({ spec, readOnly = false, viewMode = false, children }: A2uiFormProviderProps) {
  const send = useBoardFetch()
  // Compared as text, so a new `spec` object with the same form data doesn't touch the values.
  const seed = JSON.stringify(seedOf(spec))
  const [form, setForm] = useState<{ readonly seed: string; readonly values: Values }>(() => ({
    seed,
    values: seedOf(spec),
  }))
  // Another specification: its own keys, with what they hold already.
  const current = form.seed === seed ? form : { seed, values: reseeded(form.values, seedOf(spec)) }
  // State is set during the render, which React allows for a component's own state, and it renders
  // again before the children. The new seed ends the loop, because the next comparison finds both
  // equal.
  if (current !== form) setForm(current)
  const { values } = current

  const [submissions, setSubmissions] = useState<ReadonlyMap<string, Submission>>(new Map())
  const isMounted = useRef(true)
  // `submit` reads this ref and not the values of the render that made it. A press therefore sends
  // the newest committed values and sees a submission that has just begun.
  const latest = useRef({ values, submissions })
  useEffect(() => {
    latest.current = { values, submissions }
  }, [values, submissions])
  useEffect(() => {
    // Set again on each mount, because React's strict mode runs the cleanup once and then the
    // effect again on the same ref.
    isMounted.current = true
    return () => {
      isMounted.current = false
    }
  }, [])

  const { surfaceId, components } = spec
  const hasButton = components.some(({ component }) => component === 'Button')
  const record = useMemo((): A2uiForm => {
    const submitStateFor = (buttonId: string) => submissions.get(submissionKey(surfaceId, buttonId)) ?? IDLE
    // One button that is sending holds back all fields of the board, but not the other buttons.
    const isSending = components.some(({ id }) => submitStateFor(id).status === 'submitting')
    const buttonDisabledReason = readOnly ? A2UI_READ_ONLY_REASON : null
    const buttonFallbackReason = viewMode ? A2UI_VIEW_MODE_REASON : null
    // The first reason that applies wins: read-only, then no button at all, then sending, then the
    // preview.
    const fieldDisabledReason =
      buttonDisabledReason ??
      (hasButton ? (isSending ? A2UI_SENDING_REASON : buttonFallbackReason) : A2UI_NO_SUBMIT_REASON)

    async function submit(buttonId: string, actionId: string) {
      const key = submissionKey(surfaceId, buttonId)
      const status = latest.current.submissions.get(key)?.status
      // An accepted press is final. A failed one passes, so the user can try again.
      if (status === 'submitting' || status === 'submitted') return
      const settle = (submission: Submission) => {
        if (!isMounted.current) return
        // A second press comes before the next render.
        latest.current = {
          ...latest.current,
          submissions: new Map(latest.current.submissions).set(key, submission),
        }
        setSubmissions((last) => new Map(last).set(key, submission))
      }
      // Set before the first `await`, so the second click of a double click already finds it in
      // the ref and stops.
      settle({ status: 'submitting' })
      const message = buildA2uiActionMessage({
        ...{ name: A2UI_SUBMIT_ACTION_NAME, surfaceId, sourceComponentId: buttonId, actionId },
        context: latest.current.values,
      })
      const init = {
        method: 'POST',
        headers: { 'content-type': 'application/json' },
        body: JSON.stringify(message),
      }
      try {
        const response = await markKeptActionRowsWhenSettled([actionId], send(A2UI_ACTIONS_URL, init))
        // A refusal still has an answer that can be explained. The `catch` below is for a request
        // that gave none, where it stays unknown whether the form arrived.
        settle(response.ok ? { status: 'submitted' } : { status: 'failed', message: await refusalMessage(response) })
      } catch {
        settle({ status: 'failed', message: A2UI_SUBMIT_FAILED_MESSAGE })
      }
    }
    return {
      values,
      ...{ fieldDisabledReason, buttonDisabledReason, buttonFallbackReason, submitStateFor },
      ...(!fieldDisabledReason && {
        // Built on the last state, so two changes before a render don't overwrite each other.
        setValue: (name: string, value: string) =>
          setForm((last) => ({ ...last, values: { ...last.values, [name]: value } })),
      }),
      ...(!buttonDisabledReason && !buttonFallbackReason && { submit }),
    }
  }, [values, submissions, surfaceId, components, hasButton, readOnly, viewMode, send])
  return <A2uiFormContext value={record}>{children}</A2uiFormContext>
}

/** Agents write any value there. Fields hold text. */
function seedOf({ dataModel }: A2uiSurface): Values {
  const entries = Object.entries(isRecord(dataModel.form) ? dataModel.form : {})
  // The number 4 becomes "4" and `true` becomes "true". Objects, lists and `null` become empty
  // text.
  return Object.fromEntries(entries.map(([key, value]) => [key, typeof value === 'string' ? value : textOf(value)]))
}

function textOf(value: unknown): string {
  return typeof value === 'number' || typeof value === 'boolean' ? String(value) : ''
}

function reseeded(values: Values, seed: Values): Values {
  // The new seed decides which keys exist, and the old values win where they have one, typed or
  // not. Old `{name: 'Noor', gone: '1'}` with seed `{name: 'Somebody', late: 'x'}` gives `{name:
  // 'Noor', late: 'x'}`. A field that was emptied stays empty.
  return Object.fromEntries(
    Object.entries(seed).map(([key, value]) => [key, (Object.hasOwn(values, key) ? values[key] : value) ?? value]),
  )
}

function submissionKey(surfaceId: string | undefined, buttonId: string): string {
  // Written as a JSON list so that two different pairs can't run together into one key. A missing
  // surface id becomes `null` in it.
  return JSON.stringify([surfaceId, buttonId])
}
