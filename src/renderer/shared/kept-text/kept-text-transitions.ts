// The rules of one place's kept text, as pure functions. A text is "unsaved" until the server confirms it, "failed"
// after a save that didn't land, "too-long" while it can't be sent, and "conflict" until the person chooses. It ends
// only when the server holds it, when it becomes an aside copy, or when the person deletes it.
import type { KeptBrief } from '../../../bridge/tasks/kept-brief'
import { type Confirmed, type KeptEvent, type KeptText, type KeptTextState, ownText } from './kept-text-state'

/** Each is a whole text. Forgetting an old one can only turn a silent retry into a question. */
const SENT_LIMIT = 5

/** With an event, the changed record goes to main. Null changes nothing. */
export type Transition = { readonly patch: Partial<KeptTextState>; readonly event?: KeptEvent | null } | null
export type Sources = { readonly now: () => number; readonly newId: () => string }

export type Opened = Confirmed & { readonly slug?: string | null; readonly title: string }
type Typed = { readonly content: string; readonly baseContent: string; readonly tooLong: boolean }
type KeptMine = { readonly content: string; readonly confirmed: Confirmed; readonly asideId: string | null }

export function opened(state: KeptTextState, server: Opened, workspace: string, sources: Sources): Transition {
  const { contentMarkdown, lastEditedAt, title, slug = null } = server
  const aside = state.aside.filter(({ content }) => content !== contentMarkdown)
  const place = { workspace, slug, title, aside, open: true, replaced: false, dropped: null }
  const patch = { ...place, ...newBase(state, { contentMarkdown, lastEditedAt }) }
  const { text } = state
  if (!text) return { patch, event: aside.length < state.aside.length ? 'saved' : null }
  if (text.content === contentMarkdown) return { patch: { ...patch, text: null }, event: 'saved' }
  if (ownText(text, contentMarkdown)) {
    return { patch: { ...patch, text: rebased(text, contentMarkdown, sources) }, event: 'restored' }
  }
  return { patch: { ...patch, ...setAside(aside, text, sources) }, event: 'set-aside' }
}

export function typed(state: KeptTextState, { content, baseContent, tooLong }: Typed, { now }: Sources): Transition {
  const { text, ownSaved } = state
  if (content === state.dropped || content === text?.content) return null
  const isPaused = state.pausedSince !== null
  if (content === state.confirmed?.contentMarkdown && !isPaused && !mayStillLand(state)) {
    return { patch: { dropped: null, text: null, failure: null }, event: text && 'undone' }
  }
  const sizeWhy = tooLong ? 'too-long' : 'unsaved'
  const why = isPaused || text?.why === 'conflict' ? 'conflict' : sizeWhy
  const start = text ?? { baseContent, sent: ownSaved === null ? [] : [ownSaved] }
  const since = text?.why === why ? text.since : now()
  return { patch: { dropped: null, text: { ...start, content, why, since } }, event: 'typed' }
}

export function cleaned(state: KeptTextState, sources: Sources): Transition {
  if (!state.text) return null
  if (!state.confirmed || !mayStillLand(state)) return { patch: { text: null, failure: null }, event: 'undone' }
  const content = state.confirmed.contentMarkdown
  return typed(state, { content, baseContent: content, tooLong: false }, sources)
}

export function sent({ text }: KeptTextState, content: string): Transition {
  if (!text || text.sent.includes(content)) return null
  return { patch: { text: { ...text, sent: [...text.sent, content].slice(-SENT_LIMIT) } } }
}

export function refused({ text }: KeptTextState, content: string): Transition {
  return text && { patch: { text: { ...text, sent: text.sent.filter((one) => one !== content) } } }
}

export function saved(
  { text, sending }: KeptTextState,
  { content, confirmed, event }: { content: string; confirmed: Confirmed; event: KeptEvent },
  sources: Sources,
): Transition {
  const patch = { confirmed, ownSaved: confirmed.contentMarkdown, pausedSince: null, failure: null }
  if (!text) return { patch, event: event === 'saved' ? null : event }
  const isStored = text.content === content || text.content === confirmed.contentMarkdown
  // A save that waits behind this one may carry older content, so the text is kept until the last one has landed.
  const hasEnded = isStored && sending <= 1
  const rest = hasEnded ? null : { ...rebased(text, confirmed.contentMarkdown, sources), sent: [] }
  return { patch: { ...patch, text: rest }, event }
}

export function failed({ text, failure }: KeptTextState, { now }: Sources): Transition {
  if (text?.why !== 'unsaved') return null
  return { patch: { text: { ...text, why: 'failed', since: now() }, failure: failure ?? '' }, event: 'failed' }
}

export function paused({ open, pausedSince, text }: KeptTextState, { now }: Sources): Transition {
  const patch = open ? { pausedSince: pausedSince ?? now() } : {}
  if (!text || text.why === 'conflict') return { patch }
  return { patch: { ...patch, text: { ...text, why: 'conflict', since: now() } }, event: 'paused' }
}

export function keptMine(
  state: KeptTextState,
  { content, confirmed, asideId }: KeptMine,
  sources: Sources,
): Transition {
  const { text } = state
  const aside = state.aside.filter(({ id }) => id !== asideId)
  const isOther = text !== null && text.content !== content
  const rest = isOther ? { ...setAside(aside, text, sources), dropped: text.content } : { text: null }
  return { patch: { ...newBase(state, confirmed), aside, replaced: state.open, ...rest }, event: 'kept-mine' }
}

export function restored(state: KeptTextState, confirmed: Confirmed, sources: Sources): Transition {
  const { text, aside } = state
  const patch = newBase(state, confirmed)
  if (!text) return { patch }
  return { patch: { ...patch, ...setAside(aside, text, sources), dropped: text.content }, event: 'set-aside' }
}

export function tookNewer({ open, generation, text }: KeptTextState): Transition {
  const patch = { replaced: open, generation: generation + 1, ownSaved: null }
  return text ? { patch: { ...patch, text: null, dropped: text.content }, event: 'took-newer' } : { patch }
}

export function putAside({ text, aside }: KeptTextState, sources: Sources): Transition {
  return text && { patch: setAside(aside, text, sources), event: 'set-aside' }
}

/** Merges what main kept from an earlier run. What the page already holds wins, and the rest goes aside. */
export function merged(state: KeptTextState, kept: KeptBrief, { newId }: Sources): Transition {
  const known = new Set(state.aside.map(({ content }) => content))
  if (!state.text && !state.open) {
    const aside = [...kept.aside.filter(({ content }) => !known.has(content)), ...state.aside]
    const { workspace, text } = kept
    return { patch: { workspace, text, aside, slug: state.slug ?? kept.slug, title: state.title || kept.title } }
  }
  if (state.text) known.add(state.text.content)
  if (state.confirmed) known.add(state.confirmed.contentMarkdown)
  const copies = kept.text ? [...kept.aside, { id: newId(), content: kept.text.content }] : kept.aside
  const added = copies.filter(({ content }) => !known.has(content))
  return { patch: { aside: [...added, ...state.aside] }, event: added.length > 0 ? 'set-aside' : 'saved' }
}

/** While an earlier save may yet land, going back to the confirmed content is a change that needs saving too. */
function mayStillLand({ text, sending, confirmed }: KeptTextState): boolean {
  return text !== null && (sending > 0 || text.sent.some((content) => content !== confirmed?.contentMarkdown))
}

function newBase({ generation }: KeptTextState, confirmed: Confirmed) {
  return { confirmed, pausedSince: null, failure: null, generation: generation + 1, ownSaved: null }
}

function rebased(text: KeptText, baseContent: string, { now }: Sources): KeptText {
  return { ...text, baseContent, why: text.why === 'too-long' ? 'too-long' : 'unsaved', since: now() }
}

function setAside(aside: KeptBrief['aside'], { content }: KeptText, { newId }: Sources) {
  const isThere = aside.some((copy) => copy.content === content)
  return { text: null, aside: isThere ? aside : [...aside, { id: newId(), content }] }
}
