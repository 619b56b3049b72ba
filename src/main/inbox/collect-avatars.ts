import { createHash } from 'node:crypto'
import type { PeoplePhotos } from '../backend/pictures/create-people-photos'

/** Collects the pictures of one answer, so that each crosses the bridge once however many rows show it. */
export function collectAvatars() {
  const avatars: Record<string, string> = {}
  return {
    avatars,
    /** The picture's key in `avatars`, or null without a picture. Pages never see the address. */
    async keyOf(source: PeoplePhotos, address: string | null | undefined): Promise<string | null> {
      const picture = address && (await source.get(address))
      if (!address || !picture) return null
      const key = createHash('sha256').update(address).digest('hex').slice(0, 16)
      avatars[key] = picture
      return key
    },
  }
}
