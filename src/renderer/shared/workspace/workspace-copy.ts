/**
 * Holds the labels and sentences that the workspace controls share.
 */
export const WORKSPACE_COPY = {
  label: 'Workspace',
  choose: 'Choose a workspace',
  search: 'Find a workspace',
  noMatch: 'No workspace matches.',
  changing: 'Changing the workspace…',
  nextCall: 'This call stays in its workspace. Your next one goes to the new one.',
  // A full sentence, because callers put another one after it.
  closed: (name: string) => `“${name}” was closed, or you were removed from it.`,
  nothingLeft: 'Your workspace is closed',
  signInAgain: 'If you belong to another workspace, sign out and in again to open it.',
  loadFailed: "Couldn't load your workspaces.",
}
