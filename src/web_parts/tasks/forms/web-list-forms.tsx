/*
 * Puts the forms of one list into the page frame of its workspace, which alone receives the
 * workspace id.
 */
import { WebPageFrame } from '../web-page-frame'
import { ListFormsView } from './list-forms-view'

type WebListFormsProps = { readonly listId: string; readonly listName: string; readonly workspaceId: string }

export function WebListForms({ workspaceId, ...list }: WebListFormsProps) {
  return (
    <WebPageFrame workspaceId={workspaceId}>
      <ListFormsView {...list} />
    </WebPageFrame>
  )
}
