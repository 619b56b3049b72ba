import type { KeepRequest, KeptBrief } from '../../../bridge/tasks/kept-brief'
import { isOwnVersion } from './own-version'

/** A brief, a document or a task's description. A document's `placeId` is its id, not its slug. */
export type KeptPlace = Pick<KeptBrief, 'kind' | 'placeId'>
export type KeptText = NonNullable<KeptBrief['text']>
export type KeptEvent = KeepRequest['event']

/** The server's text and its version. */
export type Confirmed = { readonly contentMarkdown: string; readonly lastEditedAt: string | null }

/** What main keeps of a place, and what only this page knows about it. */
export type KeptTextState = KeptBrief & {
  /** What this window last knew the server to hold. */
  readonly confirmed: Confirmed | null
  /** An editor shows the place. */
  readonly open: boolean
  /** The number of saves under way. */
  readonly sending: number
  /** Set while saving is paused, because the server's version moved. */
  readonly pausedSince: number | null
  /** Why the saves fail, in the editor's words: empty until it has said so, and null while they don't. */
  readonly failure: string | null
  /** The open editor no longer shows the newest version. */
  readonly replaced: boolean
  /** Rises whenever the base is replaced. A save that was asked for before that is out of date. */
  readonly generation: number
  /** This window's last confirmed save in this generation. */
  readonly ownSaved: string | null
  /** What was last dropped or set aside. An editor's echo of it must not come back as new text. */
  readonly dropped: string | null
}

export const placeKey = ({ kind, placeId }: KeptPlace) => `${kind}:${placeId.toLowerCase()}`

/** The record of a place that has none yet. */
export function stateOf({ kind, placeId }: KeptPlace, workspace: string): KeptTextState {
  const kept = { kind, placeId, workspace, slug: null, title: '', text: null, aside: [] }
  const saving = { confirmed: null, sending: 0, pausedSince: null, failure: null, generation: 0, ownSaved: null }
  return { ...kept, ...saving, open: false, replaced: false, dropped: null }
}

/** Whether the server's content is what the text was typed on, or something that this window sent for it. */
export const ownText = ({ baseContent, sent, content }: KeptText, stored: string) =>
  [baseContent, ...sent].some((own) => isOwnVersion(stored, own, content))

export const holdsText = ({ text, aside }: KeptBrief) => text !== null || aside.length > 0

/** Also while the person types on after a failed save, so that its notice doesn't come and go above the line. */
export const isFailing = ({ text, failure }: KeptTextState) =>
  text?.why === 'failed' || (text?.why === 'unsaved' && failure !== null)

/** A text that is too long or in conflict waits for the person. */
export const sendableText = ({ text }: KeptBrief) => (text?.why === 'unsaved' || text?.why === 'failed' ? text : null)

/** Null stands for all workspaces. */
export const isInWorkspace = (record: KeptBrief, workspace: string | null) =>
  workspace === null || record.workspace === workspace
