import { useCallback, useEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react'
import { flushSync } from 'react-dom'
import type { EmailDraft } from '../../../../bridge/inbox/email-drafts'
import { useLeaveGuard } from '../../../shared/navigation/leave-guard'
import { withEntry } from '../../../shared/reads/create-snapshot'
import { useLatest } from '../../../shared/use-latest'
import type { EditorContext } from './create-email-editor'
import type { EmailWriteView } from './email-outcomes'
import {
  emailDetailWrite,
  emailDraftAfterSave,
  emailDraftsWithWrites,
  emailRowWrite,
  type SavedReply,
} from './email-overlays'
import { emailTick } from './email-tick'
import { useEmailWritesStore } from './email-writes-provider'
import { useEmailEdit } from './use-email-edit'
import type { EmailList } from './use-email-list'

/** Marks a row's button, with the draft's id as its value. */
export const EMAIL_ROW_ATTRIBUTE = 'data-email-row'

export type EmailPane = ReturnType<typeof useEmailPane>
type Opened = { readonly draft: EmailDraft; readonly fromCopy: boolean }

/** The state of the e-mail box in one scope. `beside`: the list stays on screen next to an open draft. */
export function useEmailPane(email: EmailList, shown: boolean, beside: boolean) {
  const { scope } = email
  const { store, entries, read, listed, rows, onSaved } = useRows(email, shown)
  const isCopy = (draftId: string) => !listed.has(draftId) && !!entries.get(draftId)?.fromCopy
  const { opened, openDraft, isOpening, back, guard } = useOpened(shown, isCopy)

  const openId = (shown && read && opened?.draft.id) || null
  const openListed = listed.get(openId ?? '') ?? null
  const openRow = openListed || opened?.fromCopy ? rows.find(({ id }) => id === openId) : null
  const open = openId === null ? null : (openRow ?? opened?.draft ?? null)
  const listRead = read && { readAt: read.readAt, draftIds: new Set(listed.keys()) }
  const openWrite = openId === null ? null : emailDetailWrite(entries.get(openId), listRead, openId)
  const rowWrite = (draftId: string) => emailRowWrite(entries.get(draftId), read?.readAt ?? 0)

  const locked = openWrite !== null && openWrite.status !== 'failed'
  const edit = useEmailEdit({ scope, openId, listed: openListed, locked, onSaved })
  useEffect(() => guard?.register(edit.check), [guard, edit.check])

  const state = read?.page.mailbox ?? 'connected'
  const gmailLink = read?.page.gmailLink ?? null
  const showsRows = shown && read !== null && state === 'connected' && (open === null || beside)
  useEffect(() => {
    for (const draftId of entries.keys()) {
      const isRowSeen = showsRows && rowWrite(draftId) && rows.some(({ id }) => id === draftId)
      if (isRowSeen || (draftId === openId && openWrite)) store.shown(scope, draftId)
    }
  })

  return {
    ...{ rows, rowWrite, open, openWrite, openListed, edit, openDraft, isOpening, back, gmailLink },
    openPartial: open !== null && opened?.fromCopy === true && openListed === null,
    mailbox: state === 'connected' ? null : { state, link: gmailLink, onOpen: email.readOnNextFocus },
    gmailOpened: email.readOnNextFocus,
    copiesOff: useCopiesOff(open, openWrite),
    send: (draft: EmailDraft, save: () => string | null) => store.send(scope, draft, save),
    discard: (draft: EmailDraft) => store.discard(scope, draft),
  }
}

/** The listed drafts with what this page saved, and the rows with what it sent and discarded. */
function useRows({ scope, list, reload, readStartedAt }: EmailList, shown: boolean) {
  const store = useEmailWritesStore()
  if (!store) throw new Error('The e-mail box needs an EmailWritesProvider around it')
  const entries = useSyncExternalStore(store.subscribe, () => store.entries(scope))
  const [saved, setSaved] = useState<ReadonlyMap<string, SavedReply>>(new Map())
  const read = list.status === 'ready' ? list.data : null

  const listed = useMemo(
    () => new Map(read?.page.drafts.map((one) => [one.id, emailDraftAfterSave(one, saved.get(one.id), read.readAt)])),
    [read, saved],
  )
  const rows = useMemo(
    () => emailDraftsWithWrites([...listed.values()], entries, read?.readAt ?? 0),
    [listed, entries, read],
  )

  const latestListed = useLatest(listed)
  const isAttached = shown && read !== null
  useEffect(() => {
    if (!isAttached) return
    const draft = (draftId: string) => latestListed.current.get(draftId) ?? null
    return store.attach({ scope: () => scope, reload, readAt: readStartedAt, draft })
  }, [isAttached, store, scope, reload, readStartedAt, latestListed])

  const onSaved: EditorContext['onSaved'] = (draftId, reply) => {
    const at = emailTick()
    // The save that comes with a send changes nothing, but an earlier one may have.
    setSaved((all) => withEntry(all, draftId, { ...reply, at, changed: reply.changed || !!all.get(draftId)?.changed }))
  }
  return { store, entries, read, listed, rows, onSaved }
}

/** Which draft is open. Every move waits until the reply is saved. */
function useOpened(shown: boolean, isCopy: (draftId: string) => boolean) {
  const guard = useLeaveGuard()
  const [opened, setOpened] = useState<Opened | null>(null)
  if (!shown && opened) setOpened(null)

  const cameFrom = useRef<string | null>(null)
  useEffect(() => {
    if (opened || cameFrom.current === null) return
    const rows = [...document.querySelectorAll<HTMLElement>(`[${EMAIL_ROW_ATTRIBUTE}]`)]
    rows.find((row) => row.getAttribute(EMAIL_ROW_ATTRIBUTE) === cameFrom.current)?.focus()
    cameFrom.current = null
  }, [opened])

  const attempt = (go: () => void) => (guard ? void guard.attempt(go) : go())
  const opening = useRef(() => {})
  const latestOpen = useLatest((draft: EmailDraft) => {
    if (draft.id === opened?.draft.id) return guard?.stay()
    // At once, or a press just before the next render would still send the reply that is being left.
    opening.current = () => flushSync(() => setOpened({ draft, fromCopy: isCopy(draft.id) }))
    attempt(opening.current)
  })
  return {
    guard,
    opened,
    /** It never changes, so that typing a reply doesn't render the rows. */
    openDraft: useCallback((draft: EmailDraft) => latestOpen.current(draft), [latestOpen]),
    /** Another draft opens as soon as the reply is saved. */
    isOpening: () => guard?.waitsFor(opening.current) ?? false,
    back: () =>
      attempt(() => {
        cameFrom.current = opened?.draft.id ?? null
        setOpened(null)
      }),
  }
}

const copiesOf = ({ cc, bcc }: EmailDraft) => JSON.stringify([cc, bcc])

/** Whether a send was refused for its copies, for as long as the draft has the same ones. */
function useCopiesOff(open: EmailDraft | null, write: EmailWriteView | null) {
  const [refused, setRefused] = useState<ReadonlyMap<string, string>>(new Map())
  const copiesOff = (draft: EmailDraft) => refused.get(draft.id) === copiesOf(draft)
  if (open && write?.status === 'failed' && write.next === 'copies-off' && !copiesOff(open)) {
    setRefused(withEntry(refused, open.id, copiesOf(open)))
  }
  return copiesOff
}
