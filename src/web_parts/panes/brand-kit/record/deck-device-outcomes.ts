// Decks use at most one design device of each kind. This decides which one, and why each of the others isn't drawn.
import type { BrandKitFacts, BrandKitLogo, ColorRole, DeckDevice } from './brand-kit-facts'

type Reason = 'notSure' | 'noLayout' | 'colourHasNoUse' | 'noLogo' | 'footerAlreadyShows'
type Part = 'letterCase' | 'weight' | 'logo'
export type DeviceOutcome =
  { readonly kind: 'used' | 'anotherStyle' | Reason } | { readonly kind: 'usedInPart'; readonly part: Part }

type Drawing = {
  /** Without it, every device of the kind has a layout. */
  readonly hasLayout?: (device: DeckDevice) => boolean
  /** The roles that it can be drawn in. Without them, the device's colour is ignored. */
  readonly colors?: readonly ColorRole[]
  readonly nothingToDraw?: (device: DeckDevice, logos: readonly BrandKitLogo[]) => Reason | undefined
  readonly partLeftOut?: (device: DeckDevice) => Part | undefined
  /** Of two devices seen equally often, one that is preferred wins over one that isn't. */
  readonly isPreferred?: (device: DeckDevice) => boolean
}

const TEXT_COLORS: readonly ColorRole[] = ['text', 'muted', 'accent', 'core']
const FILL_COLORS: readonly ColorRole[] = ['accent', 'core', 'text', 'border', 'surface']
const DARK_COVER_COLORS: readonly ColorRole[] = ['text', 'accent', 'core']

const DRAWINGS: Readonly<Record<DeckDevice['kind'], Drawing>> = {
  label: { colors: TEXT_COLORS },
  rule: { colors: FILL_COLORS, hasLayout: ({ edge, position }) => (edge ?? position ?? 'top') === 'top' },
  card: { colors: FILL_COLORS, hasLayout: ({ edge }) => edge === 'top' || edge === 'left' || edge === 'full' },
  table: { colors: FILL_COLORS, partLeftOut: ({ textCase }) => textCase && 'letterCase' },
  number: { colors: TEXT_COLORS, partLeftOut: ({ weight }) => weight && 'weight' },
  cover: {
    colors: [...DARK_COVER_COLORS, 'background', 'surface'],
    isPreferred: ({ colorRole }) => DARK_COVER_COLORS.some((role) => role === colorRole),
  },
  closing: {
    hasLayout: ({ closingKind }) => closingKind === 'wordmark',
    // The closing slide is dark.
    nothingToDraw: (_device, logos) =>
      logos.some(({ variant }) => variant === 'wordmark' || variant === 'light') ? undefined : 'noLogo',
  },
  footer: {
    colors: TEXT_COLORS,
    nothingToDraw: ({ contents = [] }) =>
      contents.includes('client') || contents.includes('report') ? undefined : 'footerAlreadyShows',
    partLeftOut: ({ contents }) => (contents?.includes('logo') ? 'logo' : undefined),
  },
  other: { hasLayout: () => false },
}

/** Every device with its outcome, in the kit's order. */
export function deckDeviceOutcomes({ deckDevices = [], logos }: Pick<BrandKitFacts, 'deckDevices' | 'logos'>) {
  const chosen = readKit(deckDevices, logos)
  function outcomeOf(device: DeckDevice): DeviceOutcome {
    const reason = readDevice(device, logos)
    if (reason) return { kind: reason }
    if (chosen.get(device.kind) !== device) return { kind: 'anotherStyle' }
    const part = DRAWINGS[device.kind].partLeftOut?.(device)
    return part ? { kind: 'usedInPart', part } : { kind: 'used' }
  }
  return deckDevices.map((device) => ({ device, outcome: outcomeOf(device) }))
}

/** The device that is drawn, by kind. */
function readKit(devices: readonly DeckDevice[], logos: readonly BrandKitLogo[]) {
  const chosen = new Map<DeckDevice['kind'], DeckDevice>()
  for (const device of devices) {
    const best = chosen.get(device.kind)
    if (!readDevice(device, logos) && (!best || outranks(device, best))) chosen.set(device.kind, device)
  }
  return chosen
}

/** Why the device can't be drawn, if it can't. */
function readDevice(device: DeckDevice, logos: readonly BrandKitLogo[]): Reason | undefined {
  const { hasLayout, colors, nothingToDraw } = DRAWINGS[device.kind]
  if (device.confidence !== 'sure') return 'notSure'
  if (hasLayout && !hasLayout(device)) return 'noLayout'
  if (colors && device.colorRole && !colors.includes(device.colorRole)) return 'colourHasNoUse'
  return nothingToDraw?.(device, logos)
}

function outranks(candidate: DeckDevice, best: DeckDevice): boolean {
  const slidesOf = ({ citations }: DeckDevice) => citations.flatMap(({ slideNumbers }) => slideNumbers).length
  if (slidesOf(candidate) !== slidesOf(best)) return slidesOf(candidate) > slidesOf(best)
  const { isPreferred } = DRAWINGS[candidate.kind]
  if (isPreferred && isPreferred(candidate) !== isPreferred(best)) return isPreferred(candidate)
  return candidate.id.localeCompare(best.id) < 0
}
