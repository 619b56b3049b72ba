/*
 * Turns a start request into a plan that names a real source, or into an answer that says why
 * recording can't start. The checks run in order: the picked area, then the permissions, then the
 * source. Computer sound that can't be had is dropped with a warning instead of stopping the clip.
 */
import type {
  ClipSourceChoice,
  ClipStartAnswer,
  ClipStartRequest,
  ComputerSoundSupport,
} from '../../../bridge/clips/clip-recording'
import type { Log } from '../../backend/logger'
import type { PickedPart } from '../overlays/create-clip-area'
import { CLIP_COPY } from './clip-copy'
import type { ClipPermissions } from './create-clip-permissions'
import type { ClipSources, ResolvedSource } from './create-clip-sources'

/**
 * Keyed by the kind asked for. A camera has no entry, because resolving one never gives null.
 */
const SOURCE_GONE = { window: CLIP_COPY.windowGone, area: CLIP_COPY.screenGone, screen: CLIP_COPY.noScreen }

/** A start request, held against what is on screen and what the system allows. */
export type ClipPlan = Omit<ClipStartRequest, 'source'> & {
  readonly source: ResolvedSource
  readonly area: PickedPart | null
}

export type PlanDeps = {
  readonly sources: Pick<ClipSources, 'screenOf' | 'resolve'>
  readonly permissions: Pick<ClipPermissions, 'missing' | 'message'>
  readonly area: { readonly picked: () => PickedPart | null }
  readonly computerSound: ComputerSoundSupport
  readonly log: Log
}

type Planned = { readonly status: 'planned'; readonly plan: ClipPlan } | Exclude<ClipStartAnswer, { status: 'started' }>

/** It may take long: the system can ask the person for a permission. */
export async function planClip(
  request: ClipStartRequest,
  cameraName: (cameraId: string) => string | null,
  { sources, permissions, area: areaPicker, computerSound: support, log }: PlanDeps,
): Promise<Planned> {
  const { kind } = request.source
  const area = kind === 'area' ? areaPicker.picked() : null
  // Checked first, so that nobody is asked for a permission for a clip that has no area.
  if (kind === 'area' && !area) return { status: 'unavailable', message: CLIP_COPY.noArea }

  async function resolve(choice: ClipSourceChoice): Promise<ResolvedSource | null> {
    // The camera's id is taken as it is. A camera that was never listed has no known name and is
    // called "Camera".
    if (choice.kind === 'camera') return { kind, id: choice.cameraId, name: cameraName(choice.cameraId) ?? 'Camera' }
    return area ? sources.screenOf(area.displayId) : sources.resolve(choice)
  }

  // The permission comes first: a Mac that hasn't granted the screen fails to list it, or lists no windows.
  const isCamera = kind === 'camera'
  // A camera clip takes no bubble, so the request's bubble camera is dropped here and neither
  // needs a permission nor reaches the plan.
  const bubbleCameraId = isCamera ? null : request.bubbleCameraId
  const permission = await permissions.missing({
    screen: !isCamera,
    camera: isCamera || bubbleCameraId !== null,
    microphone: request.microphoneId !== null,
  })
  if (permission) {
    log.warn('clips.permission_missing', { permission })
    return { status: 'needs-permission', permission, message: permissions.message(permission) }
  }

  const source = await resolve(request.source)
  // The swap to `screen` only satisfies the types, since `SOURCE_GONE` has no camera key.
  if (!source) return { status: 'unavailable', message: SOURCE_GONE[isCamera ? 'screen' : kind] }

  const supported = support.status === 'available'
  // All three must hold: a window clip with sound asked for on a system without support is planned
  // with `computerSound` false.
  const computerSound = request.computerSound && !isCamera && supported
  if (request.computerSound && !computerSound) log.warn('clips.computer_sound_left_out', { kind, supported })
  return {
    status: 'planned',
    plan: { source, area, microphoneId: request.microphoneId, bubbleCameraId, computerSound },
  }
}
