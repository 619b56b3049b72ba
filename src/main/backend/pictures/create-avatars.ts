import { within } from '../../../bridge/time/start-timer'
import type { Log } from '../logger'
import { FACE_WAIT_MS, type PeoplePhotos } from './create-people-photos'
import { createPictureCache } from './create-picture-cache'
import type { VemraFiles } from './create-vemra-files'

/** The faces that the web app offers to those who have no photo: people and agents. */
const PRESET_AVATAR = /^\/avatars\/[\w-]+\.(png|jpg|webp)$/
/** Sharp on a high-density screen at the largest avatar size. */
const AVATAR_WIDTH = 128
const AVATAR_MAX_BYTES = 128 * 1_024

type Deps = {
  readonly files: VemraFiles | null
  readonly vemraOrigin?: string | null
  readonly photos?: PeoplePhotos | null
  readonly log: Log
}

/** Preset avatars come from the web app, everything else from people's photos. */
export function createAvatars({ files, vemraOrigin = null, photos = null, log }: Deps): PeoplePhotos {
  const presets =
    files &&
    createPictureCache({
      read: (path) => files.readImage(path, { width: AVATAR_WIDTH, maxBytes: AVATAR_MAX_BYTES }),
      describe: (path) => ({ path }),
      log,
    })
  return {
    async get(avatarUrl) {
      const path = isPreset(avatarUrl) ? avatarUrl : avatarPath(avatarUrl, vemraOrigin)
      if (isPreset(path)) return presets && within(presets.get(path), FACE_WAIT_MS)
      return photos?.get(avatarUrl) ?? null
    },
    clear() {
      presets?.clear()
      photos?.clear()
    },
  }
}

function isPreset(value: unknown): value is string {
  return typeof value === 'string' && PRESET_AVATAR.test(value)
}

/** The path of an address on the web app's origin. */
function avatarPath(avatarUrl: unknown, vemraOrigin: string | null): string | null {
  if (typeof avatarUrl !== 'string' || vemraOrigin === null || !URL.canParse(avatarUrl, vemraOrigin)) return null
  const { origin, pathname, search, hash } = new URL(avatarUrl, vemraOrigin)
  return origin === new URL(vemraOrigin).origin && !search && !hash ? pathname : null
}
