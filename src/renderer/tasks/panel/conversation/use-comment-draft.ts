import { type ChangeEvent, type RefObject, type SyntheticEvent, useCallback, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { matches, searchKey } from '../../../shared/search-text'
import { changeBetween, commentBody, commentDraft, type MentionPick, mentionQuery, shiftPicks } from './comment-format'
import type { ConversationRoster } from './use-roster'

const MENTION_ROWS = 8

export type MentionCandidate = { readonly id: string; readonly name: string; readonly agent: boolean }

/** The text of a composer, the mentions picked in it, and the list for the one being typed. */
export function useCommentDraft(
  initial: string,
  roster: Pick<ConversationRoster, 'people' | 'agents'>,
  boxRef: RefObject<HTMLTextAreaElement | null>,
) {
  const [draft, setDraft] = useState(() => commentDraft(initial))
  /** Null keeps the list closed until the person types or moves the caret. */
  const [caret, setCaret] = useState<number | null>(null)
  const [highlight, setHighlight] = useState(0)
  /** The at sign whose list was closed with Escape. */
  const [closedAt, setClosedAt] = useState<number | null>(null)
  /** Where `insert` put the caret. The browser reports that as a move, which must not open the list again. */
  const placedCaret = useRef<number | null>(null)

  const query = caret === null ? null : mentionQuery(draft.text, caret)
  const isOpen = query !== null && query.start !== closedAt
  const candidates = isOpen ? candidatesFor(query.query, roster) : []
  const active = Math.max(0, Math.min(highlight, candidates.length - 1))

  function insert(from: number, to: number, inserted: string, added: readonly MentionPick[] = []) {
    placedCaret.current = from + inserted.length
    // At once, because the next upload to finish reads its place from the box.
    flushSync(() => {
      setDraft(({ text, picks }) => ({
        text: text.slice(0, from) + inserted + text.slice(to),
        picks: [...shiftPicks(picks, from, to - from, inserted.length), ...added],
      }))
      setCaret(null)
    })
    boxRef.current?.setSelectionRange(from + inserted.length, from + inserted.length)
  }

  /** Adds a stored body as a paragraph of its own. */
  const append = useCallback((body: string) => {
    setDraft(({ text, picks }) => commentDraft(text === '' ? body : `${commentBody(text, picks)}\n\n${body}`))
  }, [])

  return {
    ...draft,
    append,
    /** Puts a stored body into the box, if that is empty. */
    putBack: (body: string) => setDraft((latest) => (latest.text === '' ? commentDraft(body) : latest)),
    boxProps: {
      value: draft.text,
      onChange({ target: { value, selectionStart } }: ChangeEvent<HTMLTextAreaElement>) {
        const { from, removed, added } = changeBetween(draft.text, value)
        placedCaret.current = null
        setDraft({ text: value, picks: shiftPicks(draft.picks, from, removed, added) })
        setCaret(selectionStart)
        setHighlight(0)
        if (closedAt !== null && value[closedAt] !== '@') setClosedAt(null)
      },
      onSelect({ currentTarget: { selectionStart } }: SyntheticEvent<HTMLTextAreaElement>) {
        if (selectionStart === placedCaret.current) return
        placedCaret.current = null
        setCaret(selectionStart)
      },
      onBlur: () => setCaret(null),
    },
    mentions: {
      isOpen,
      candidates,
      active,
      highlight: setHighlight,
      close: () => setClosedAt(query?.start ?? null),
      /** An agent's name is written as plain text. */
      pick({ id, name: fullName, agent }: MentionCandidate) {
        if (!query) return
        const name = fullName.replace(/[[\]]/g, '') // A bracket would end the stored token early.
        const { start } = query
        insert(start, start + 1 + query.query.length, `@${name} `, agent ? [] : [{ userId: id, name, start }])
        boxRef.current?.focus()
      },
    },
    /** Takes the place of the selected text if that is still `replaced`. Any other selected text stays. */
    insertAtCaret(inserted: string, replaced?: string) {
      const box = boxRef.current
      if (!box) return
      const { value, selectionStart, selectionEnd } = box
      const isSame = value.slice(selectionStart, selectionEnd) === replaced
      insert(isSame ? selectionStart : selectionEnd, selectionEnd, inserted)
    },
    clear() {
      setDraft({ text: '', picks: [] })
      setCaret(null)
      setClosedAt(null)
    },
  }
}

function candidatesFor(query: string, { people, agents }: Pick<ConversationRoster, 'people' | 'agents'>) {
  const everybody: MentionCandidate[] = [
    ...people.map(({ id, name }) => ({ id, name, agent: false })),
    ...agents.map(({ id, name }) => ({ id, name, agent: true })),
  ]
  // A space after the whole name ends the mention, so it counts.
  const wanted = searchKey(query) + (query.endsWith(' ') ? ' ' : '')
  return everybody.filter(({ name }) => matches(wanted, name)).slice(0, MENTION_ROWS)
}
