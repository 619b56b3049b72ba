/** Texts shared by several parts of the calls library. */
export const CALLS_COPY = {
  title: 'Calls',
  tabsLabel: 'Calls',
  tabMy: 'My calls',
  tabTeam: 'Team calls',
  tabRecordings: 'Recordings',
  clients: 'Clients',
  noClientRecordings: 'No recordings with this client yet.',
  needsWorkspace: 'Choose a workspace',
  needsWorkspaceHow: 'Its calls show here. You can change it in the menu under your name.',
  moreWorkspaces: 'Its calls show here. The menu under your name lists all that you belong to.',
  workspaces: 'Your workspaces',
  loading: 'Loading calls…',
  landed: (count: number) => (count === 1 ? '1 call' : `${count} calls`),
  failed: "Your calls didn't load.",
}
