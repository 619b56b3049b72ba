/*
 * Loads the photos of the workspace's people once the choice of workspace is known, and again when
 * the window gets the focus after ten minutes or more. The user's own photo goes into the same map
 * under the lower-cased id, so the context needs only that map and the id.
 */
import { type ReactNode, useEffect, useState } from 'react'
import type { PeopleFaces } from '../../../bridge/account/account-settings'
import { appWorkspaceOf, useWorkspaces } from '../workspace/use-workspaces'
import { PeoplePhotosContext } from './person-photo'

export const PEOPLE_PHOTOS_STALE_MS = 600_000

/** Provides the photos of the workspace's people. Old ones stay until new ones have loaded. */
export function PeoplePhotosProvider({ userId, children }: { userId: string; children: ReactNode }) {
  const ownId = userId.toLowerCase()
  const workspaces = useWorkspaces()
  const choiceIsKnown = workspaces.status !== 'loading'
  const workspaceId = appWorkspaceOf(workspaces)
  const [photos, setPhotos] = useState<PeopleFaces['people']>({})

  // biome-ignore lint/correctness/useExhaustiveDependencies: another workspace has other people.
  useEffect(() => {
    if (!choiceIsKnown) return
    let active = true
    let readAt = 0
    async function read() {
      // Noted before the request, so that a focus during a slow read doesn't start a second one. A
      // failed read also waits the full time before a focus repeats it.
      readAt = Date.now()
      try {
        const answer = await vemra.account.faces()
        // A refusal keeps the photos already shown, as does an answer that arrives after the
        // cleanup.
        if (!active || answer.status !== 'ok') return
        const { own, people } = answer.faces
        // The profile photo comes last in order to replace the team's photo of the same person.
        setPhotos(own ? { ...people, [ownId]: own } : people)
      } catch (error) {
        console.warn('people_photos.load_failed', error)
      }
    }
    const readWhenStale = () => {
      if (Date.now() - readAt >= PEOPLE_PHOTOS_STALE_MS) void read()
    }
    void read()
    window.addEventListener('focus', readWhenStale)
    return () => {
      active = false
      window.removeEventListener('focus', readWhenStale)
    }
  }, [choiceIsKnown, workspaceId, ownId])

  return <PeoplePhotosContext value={{ photos, ownId }}>{children}</PeoplePhotosContext>
}
