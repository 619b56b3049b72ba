/*
 * Ties one editor instance to the draft that is open: layout effects pass it the latest context
 * and then the draft, and the hook returns its view with its operations.
 */
import { useLayoutEffect, useState, useSyncExternalStore } from 'react'
import { createEmailEditor, type EditorContext, UNTOUCHED } from './create-email-editor'
import { replyTooLong, sameReply } from './reply-text'

export type EmailEdit = ReturnType<typeof useEmailEdit>
type Options = EditorContext & { readonly scope: string; readonly openId: string | null }

/** The reply editor, bound to the open draft. */
export function useEmailEdit({ scope, openId, ...context }: Options) {
  const [{ view, subscribe, setContext, open, ...operations }] = useState(createEmailEditor)
  useLayoutEffect(() => setContext(context))
  // The key joins scope and id, so the same id in another scope opens afresh.
  useLayoutEffect(() => open(openId && JSON.stringify([scope, openId]), openId), [open, scope, openId])

  const { draftId, confirmed, ...shown } = useSyncExternalStore(subscribe, view)
  // False until the editor has caught up with openId. Until then the listed reply is shown as
  // untouched.
  const current = draftId !== null && draftId === openId
  return {
    ...operations,
    ...(current ? shown : { ...UNTOUCHED, text: context.listed?.draftBody ?? '' }),
    current,
    unsaved: current && !sameReply(shown.text, confirmed),
    tooLong: current && replyTooLong(shown.text),
  }
}
