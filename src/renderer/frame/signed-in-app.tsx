import type { ReactNode } from 'react'
import type { AuthUser } from '../../bridge/account/auth-state'
import { ChatProvider } from '../chat/chat-provider'
import { AgentFacesProvider } from '../shared/faces/agent-faces-provider'
import { PeoplePhotosProvider } from '../shared/faces/people-photos-provider'
import { KeptPagesProvider } from '../shared/reads/kept-pages'
import { useWorkspaces, workspaceToRead } from '../shared/workspace/use-workspaces'
import { SignedInFrame } from './signed-in-frame'

type Props = {
  readonly user: AuthUser
  /** Rendered over the frame, which stays mounted and keeps any drafts. */
  readonly cover?: ReactNode
}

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
