import { beginWork } from '../../shared/unsent/begin-work'
import { CHAT_COPY } from '../chat-copy'

/** The id is empty for somebody who never chooses a workspace. */
export type ChatWorkspace = { readonly id: string; readonly name: string | null }

/** Call it when the person presses, before the request goes out: its answer may come in another workspace. */
export function chosenWorkspace(): ChatWorkspace {
  const { workspaceId, workspaceName } = beginWork()
  return { id: workspaceId, name: workspaceName }
}

/** The name of a chat's workspace, where that isn't the chosen one. */
export function elsewhereOf(workspace: ChatWorkspace | null, chosenId: string): string | null {
  return workspace === null || workspace.id === chosenId ? null : (workspace.name ?? CHAT_COPY.otherWorkspace)
}
