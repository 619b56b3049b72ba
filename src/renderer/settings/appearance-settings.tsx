/*
 * Draws the theme page: a heading, a row of preview cards that act as one radio group, and a note.
 * The chosen theme is picked out of the settings view, and a press or an arrow move goes back
 * through `theme.choose`, so the cards keep no choice of their own. While the settings load or
 * can't be read, a status line or a retry box stands above the note. A failed save shows its error
 * under the cards, which stay usable.
 */
import { type KeyboardEvent, useId } from 'react'
import type { SettingsState, ThemeChoice } from '../../bridge/settings/settings-state'
import { THEME_LABELS } from '../../bridge/settings/theme-labels'
import { cx } from '../shared/cx'
import { FormError } from '../shared/fields/form-error'
import { nextRovingIndex } from '../shared/focus/next-roving-index'
import { SettingsIcon, type SettingsIconName } from '../shared/icons/settings-icon'
import { PageNote } from './page-pieces'
import { ReadFailed } from './read-failed'
import { useSettingsChoice, useSettingsState } from './use-settings-choice'

const APPEARANCE_COPY = {
  theme: 'Theme',
  loading: 'Loading…',
  loadFailed: "Couldn't load your theme.",
  note: "System follows your computer's light or dark appearance. The theme applies to this computer only.",
}

/**
 * The order here is both the order on screen and the order in which the keys move, because `step`
 * uses the same index for this list and for the buttons.
 */
const LOOKS: readonly { look: ThemeChoice; icon: SettingsIconName }[] = [
  { look: 'light', icon: 'sun' },
  { look: 'dark', icon: 'moon' },
  { look: 'system', icon: 'monitor' },
]

/** Not tokens: each preview shows its own theme, whichever one is in use. */
const PREVIEW: Readonly<Record<ThemeChoice, { ground: string; panel: string }>> = {
  light: { ground: '#e9ece9', panel: '#ffffff' },
  dark: { ground: '#0a0b0a', panel: '#2a2f2c' },
  system: { ground: 'linear-gradient(115deg, #e9ece9 50%, #0a0b0a 50%)', panel: '#9aa19c66' },
}

const readTheme = ({ theme }: SettingsState) => theme
/**
 * `vemra` is looked up when a save runs, not when the module loads.
 */
const saveTheme = (theme: ThemeChoice) => vemra.settings.setTheme(theme)

export function AppearanceSettings() {
  const headingId = useId()
  const { view, retry } = useSettingsState()
  // The result can be missing, which is why the cards and the save error below are both guarded.
  const theme = useSettingsChoice(view, {
    label: APPEARANCE_COPY.theme,
    read: readTheme,
    save: saveTheme,
    logName: 'settings.save_theme_failed',
  })
  return (
    <div className="grid gap-3">
      <h2 id={headingId} className="type-heading">
        {APPEARANCE_COPY.theme}
      </h2>
      {view.status === 'error' && (
        <div className="rounded-card border border-border bg-surface">
          <ReadFailed message={APPEARANCE_COPY.loadFailed} onRetry={retry} />
        </div>
      )}
      {view.status === 'loading' && (
        <p role="status" className="text-muted">
          {APPEARANCE_COPY.loading}
        </p>
      )}
      {theme && <Looks labelledBy={headingId} chosen={theme.value} onChoose={theme.choose} />}
      {theme?.saveError && <FormError>{theme.saveError}</FormError>}
      <PageNote>{APPEARANCE_COPY.note}</PageNote>
    </div>
  )
}

type LooksProps = { labelledBy: string; chosen: ThemeChoice; onChoose: (look: ThemeChoice) => void }

/**
 * The card that matches `chosen` has `tabIndex` 0 and the others have -1, so Tab enters the group
 * at the chosen card and the key handler does the rest.
 */
function Looks({ labelledBy, chosen, onChoose }: LooksProps) {
  function step(event: KeyboardEvent<HTMLElement>, from: number) {
    // A key that gives no index becomes -1, and `LOOKS[-1]` is undefined, so the function returns
    // before `preventDefault` and keys such as Tab keep their normal effect.
    const index = nextRovingIndex(event.key, from, LOOKS.length) ?? -1
    const next = LOOKS[index]
    if (!next) return
    event.preventDefault()
    // The buttons are found by position, so the group must hold one button for each look, in the
    // order of `LOOKS`, and no other button inside a card.
    event.currentTarget.parentElement?.querySelectorAll('button')[index]?.focus()
    // Moving the focus also chooses, as radio buttons do. The new choice then gives the focused
    // card the `tabIndex` of 0.
    onChoose(next.look)
  }

  return (
    <div role="radiogroup" aria-labelledby={labelledBy} className="grid grid-cols-3 gap-3">
      {LOOKS.map(({ look, icon }, index) => (
        // biome-ignore lint/a11y/useSemanticElements: the whole card is the control, and shows no radio button
        <button
          key={look}
          type="button"
          role="radio"
          aria-checked={look === chosen}
          tabIndex={look === chosen ? 0 : -1}
          onClick={() => look !== chosen && onChoose(look)}
          onKeyDown={(event) => step(event, index)}
          className={cx(
            'grid gap-2 rounded-card border bg-surface p-2 type-strong transition-colors duration-80',
            look === chosen ? 'border-primary ring-1 ring-primary' : 'border-border text-secondary hover:border-edge',
          )}
        >
          <Preview look={look} />
          <span className="flex items-center gap-2 px-1">
            <SettingsIcon name={icon} size={16} />
            {THEME_LABELS[look]}
          </span>
        </button>
      ))}
    </div>
  )
}

/**
 * The panel colour is set as the text colour, and the three inner spans fill themselves with it
 * through `bg-current`. The first span takes both rows of the narrow column, and the others become
 * a thin bar and the area below it. It is hidden from screen readers because the card's text
 * already names the theme.
 */
function Preview({ look }: { look: ThemeChoice }) {
  const { ground, panel } = PREVIEW[look]
  return (
    <span
      aria-hidden
      style={{ background: ground, color: panel }}
      className="grid h-24 grid-cols-[1fr_4fr] grid-rows-[0.75rem_1fr] gap-1.5 rounded-tick p-2 *:rounded-tick *:bg-current"
    >
      <span className="row-span-2" />
      <span />
      <span />
    </span>
  )
}
