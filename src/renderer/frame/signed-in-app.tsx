/*
 * Wraps the signed-in frame in the providers that its pages read from, most of them bound to the
 * user's id. The agent faces get the workspace being read as their epoch instead. The cover is a
 * sibling after the providers, so adding or removing it leaves the frame's place in the tree, and
 * with it the frame's state, unchanged.
 */
import type { ReactNode } from 'react'
import type { AuthUser } from '../../bridge/account/auth-state'
import { ChatProvider } from '../chat/chat-provider'
import { AgentFacesProvider } from '../shared/faces/agent-faces-provider'
import { PeoplePhotosProvider } from '../shared/faces/people-photos-provider'
import { FIRST_AREA } from '../shared/navigation/areas'
import { KeptPagesProvider } from '../shared/reads/kept-pages'
import { useWorkspaces, workspaceToRead } from '../shared/workspace/use-workspaces'
import { AREA_PAGES } from './area-pages'
import { SignedInFrame } from './signed-in-frame'

type Props = {
  readonly user: AuthUser
  /** Rendered over the frame, which stays mounted and keeps any drafts. */
  readonly cover?: ReactNode
}

/** Lets the frame and its first page appear in the same paint. */
export const preloadFirstArea = () => AREA_PAGES[FIRST_AREA]?.Page.preload()

/**
 * Kept at module level so that the provider gets the same function on each render; an inline one
 * would be a new prop every time.
 */
const listAgents = () => vemra.chat.listAgents()

export function SignedInApp({ user, cover }: Props) {
  const workspace = workspaceToRead(useWorkspaces())
  return (
    <>
      <KeptPagesProvider userId={user.id}>
        <PeoplePhotosProvider userId={user.id}>
          <AgentFacesProvider listAgents={listAgents} epoch={workspace}>
            <ChatProvider userId={user.id}>
              <SignedInFrame user={user} />
            </ChatProvider>
          </AgentFacesProvider>
        </PeoplePhotosProvider>
      </KeptPagesProvider>
      {cover}
    </>
  )
}
