import { createContext, type ReactNode, useContext } from 'react'

type Participants = {
  readonly participants: readonly string[]
  /** One for each participant, in their order. */
  readonly participantPictures?: readonly (string | null)[]
}

const CallFacesContext = createContext<ReadonlyMap<string, string>>(new Map())

/** Provides the pictures of one call's participants. */
export function CallFacesProvider({
  participants,
  participantPictures,
  children,
}: Participants & { readonly children: ReactNode }) {
  return <CallFacesContext value={callFacesByName(participants, participantPictures)}>{children}</CallFacesContext>
}

/** Gives the lookup from a participant's name to their picture. */
export function useCallFaces() {
  const faces = useContext(CallFacesContext)
  return (name: string) => faces.get(name)
}

/** Two participants of one name can't be told apart, so neither gets a picture. */
export function callFacesByName(
  participants: readonly string[],
  pictures: readonly (string | null)[] = [],
): ReadonlyMap<string, string> {
  if (pictures.length !== participants.length) return new Map()
  const faces = participants.flatMap((name, at) => {
    const picture = pictures[at]
    const alone = participants.indexOf(name) === participants.lastIndexOf(name)
    return picture && alone ? [[name, picture] as const] : []
  })
  return new Map(faces)
}
