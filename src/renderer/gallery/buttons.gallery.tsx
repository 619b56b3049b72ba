/*
 * Shows what a plain table of button states leaves out: icons beside words, the three sizes, icon
 * buttons and buttons in a narrow column. The markup is static, with no state and no handlers. The
 * gallery page finds the module by its file name and renders Section under TITLE.
 */
import { Button } from '../shared/controls/button'
import type { ButtonVariant } from '../shared/controls/button-class'
import { IconButton } from '../shared/controls/icon-button'
import { Specimen } from '../shared/gallery/specimen'
import { CallIcon } from '../shared/icons/call-icon'

/**
 * One button is drawn for each entry, keyed by variant, so a variant may appear only once.
 */
const VARIANTS: readonly { variant: ButtonVariant; label: string }[] = [
  { variant: 'primary', label: 'Create list' },
  { variant: 'secondary', label: 'Cancel' },
  { variant: 'quiet', label: 'Hide' },
  { variant: 'delete', label: 'Delete list' },
]

export const TITLE = 'Buttons'

/**
 * The page renders this without props, so whatever a sample needs must come from this module or
 * its imports.
 */
export function Section() {
  // The size specimen pairs each size with its busy twin in one flat list of six. The twin's key
  // adds a word, as in "bar busy", because two siblings with the key "bar" would clash. In the
  // last specimen the grid and its maximum width set how wide the buttons can grow.
  return (
    <div className="grid gap-6 md:grid-cols-2">
      <Specimen title="with an icon">
        {VARIANTS.map(({ variant, label }) => (
          <Button key={variant} variant={variant} size="bar">
            <CallIcon name="share" className="size-4" />
            {label}
          </Button>
        ))}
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
      <Specimen title="icons: 32 in bars, 28 in rows; open">
        <IconButton label="More">
          <CallIcon name="more" className="size-4" />
        </IconButton>
        <IconButton label="Close" size="icon-small">
          <CallIcon name="x" className="size-4" />
        </IconButton>
        <IconButton label="Actions" aria-expanded>
          <CallIcon name="more" className="size-4" />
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
