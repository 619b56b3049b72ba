/*
 * Sets buttons next to each other so that variants, states and sizes can be compared by eye. A
 * specimen for each entry in VARIANTS repeats the same four looks, and fixed specimens follow for
 * links, sizes, icon buttons and buttons in a narrow column. It keeps no state and passes no
 * handlers. The gallery page collects only files ending in .gallery.tsx, so it doesn't pick this
 * component up by itself.
 */
import { Button } from '../shared/controls/button'
import type { ButtonVariant } from '../shared/controls/button-class'
import { IconButton } from '../shared/controls/icon-button'
import { CallIcon } from '../shared/icons/call-icon'
import { Specimen } from './specimen'

/**
 * The variant is the React key and the start of the specimen's title, so each may appear once,
 * while the words may repeat. Link is missing because its specimen leaves out the size and the
 * picture.
 */
const VARIANTS: readonly { variant: ButtonVariant; words: string }[] = [
  { variant: 'primary', words: 'Create list' },
  { variant: 'secondary', words: 'Cancel' },
  { variant: 'quiet', words: 'Hide' },
  { variant: 'delete', words: 'Delete list' },
  { variant: 'confirm-delete', words: 'Delete list' },
]
/**
 * Passing this as disabledReason is what makes a sample the held-back one; its other props match
 * the resting button.
 */
const WHY = 'You can view this list but not change it.'

/**
 * A new entry in VARIANTS gets all four looks without a change here. A new size has to be added to
 * the inline list, and to the specimen's title, which spells the heights out by hand.
 */
export function ButtonsShown() {
  // In the size specimen, flatMap turns three sizes into one flat list of six buttons. Siblings in
  // one list need different keys, hence "small" for the resting button and "small busy" for its
  // neighbour. Each pair stands together with the same word, so a change of width would show.
  return (
    <div className="grid gap-6 md:grid-cols-2">
      {VARIANTS.map(({ variant, words }) => (
        <Specimen key={variant} title={`${variant}: at rest, with a picture, busy, held back`}>
          <Button variant={variant} size="bar">
            {words}
          </Button>
          <Button variant={variant} size="bar">
            <CallIcon name="share" className="size-4" />
            {words}
          </Button>
          <Button variant={variant} size="bar" busy>
            {words}
          </Button>
          <Button variant={variant} size="bar" disabledReason={WHY}>
            {words}
          </Button>
        </Specimen>
      ))}
      <Specimen title="link: at rest, busy, held back">
        <Button variant="link">Use a different account</Button>
        <Button variant="link" busy>
          Use a different account
        </Button>
        <Button variant="link" disabledReason={WHY}>
          Use a different account
        </Button>
      </Specimen>
      <Specimen title="small 28, bar 32, form 36; busy keeps the width">
        {(['small', 'bar', 'form'] as const).flatMap((size) => [
          <Button key={size} variant="secondary" size={size}>
            Save
          </Button>,
          <Button key={`${size} busy`} variant="secondary" size={size} busy>
            Save
          </Button>,
        ])}
      </Specimen>
      <Specimen title="icons: at rest, chosen, busy, held back, small">
        <IconButton label="More">
          <CallIcon name="more" className="size-4" />
        </IconButton>
        <IconButton label="Search" aria-pressed>
          <CallIcon name="search" className="size-4" />
        </IconButton>
        <IconButton label="Copy" busy>
          <CallIcon name="copy" className="size-4" />
        </IconButton>
        <IconButton label="Share" disabledReason={WHY}>
          <CallIcon name="share" className="size-4" />
        </IconButton>
        <IconButton label="Close" size="icon-small">
          <CallIcon name="x" className="size-4" />
        </IconButton>
      </Specimen>
      <Specimen title="alone on a card: 40">
        <div className="grid w-full max-w-80 gap-3">
          <Button>Sign in</Button>
          <Button busy>Signing in…</Button>
          <Button variant="secondary">Continue with Google</Button>
          <Button disabled>Sign in</Button>
        </div>
      </Specimen>
    </div>
  )
}
