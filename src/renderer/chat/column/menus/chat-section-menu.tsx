/*
 * Draws the submenu that opens beside a menu's move item and puts the entry into a listed group or
 * a newly named section. It goes from choosing among the targets to naming in a text field, and
 * back to the items when the field is left with Escape. A layout effect places the panel and sets
 * the focus at each step. Keys bubble from the items or the field to the panel's onKeyDown, which
 * keeps all but Tab from the parent menu. A pick goes to sections.pick, while a name must pass
 * canCreate before sections.create gets it.
 */
import { type KeyboardEvent, useEffectEvent, useId, useLayoutEffect, useRef, useState } from 'react'
import { cx } from '../../../shared/cx'
import { FIELD_CLASS } from '../../../shared/fields/field-class'
import { nextRovingIndex } from '../../../shared/focus/next-roving-index'
import { FLOATING_LOOK } from '../../../shared/overlays/overlay-look'
import { GAP_PX, placeMenuAt } from '../../../shared/overlays/place-popup-menu'
import { MenuItem } from '../../../shared/overlays/popup-menu'
import type { PopupMenuHandle } from '../../../shared/overlays/use-popup-menu'
import { ChatIcon } from '../../faces/chat-icon'
import { SECTION_NAME_MAX_LENGTH } from '../../preferences/chat-column-prefs'
import { CHAT_COLUMN_COPY } from '../chat-column-copy'
import type { EntryPart } from '../use-chat-column'
import type { Sections } from './use-menu-items'

/** Puts the first item level with the one that opened the submenu. */
const RISE_PX = 6

type Props = {
  /** The parent menu's move item. */
  readonly anchor: HTMLElement
  readonly parent: PopupMenuHandle
  readonly sections: Sections
  readonly openedFrom: EntryPart
  readonly onBack: () => void
}

/** The submenu that moves a chat or an agent into a group, or into a section that is named on the spot. */
export function ChatSectionMenu({ anchor, parent, sections, openedFrom, onBack }: Props) {
  const { targets } = sections
  // "left-naming" draws the same items as "choosing" and differs in the focus alone: it goes back
  // to the last item, the one that opened the field.
  const [step, setStep] = useState<'choosing' | 'naming' | 'left-naming'>('choosing')
  const panelRef = useRef<HTMLDivElement>(null)
  const itemRefs = useRef<(HTMLElement | null)[]>([])
  // Shares the parent's handle but has its own id and refs, so the items of the two menus don't
  // mix. The create item gets a copy whose close does nothing, because the submenu must stay open
  // for the field.
  const menu = { ...parent, menuId: useId(), itemRefs }

  // A layout effect, so the panel is measured and placed before the browser paints it.
  useLayoutEffect(() => {
    const panel = panelRef.current
    if (!panel || !parent.menuRef.current) return
    placeBeside(panel, anchor, parent.menuRef.current)
    // In the naming step the input is found first. Otherwise the ref list decides: with 4 targets
    // at 0 to 3, the create item is at 4, which at(-1) finds.
    const first = panel.querySelector('input') ?? itemRefs.current.at(step === 'left-naming' ? -1 : 0)
    first?.focus()
  }, [anchor, parent.menuRef, step])

  function onKeyDown(event: KeyboardEvent) {
    const { key, target } = event
    if (key === 'Tab') return // The parent menu closes on it.
    // The panel is nested in the parent menu, which would otherwise act on the same key.
    event.stopPropagation()
    // The field keeps its own keys. Its Escape bubbles up to here too, and without this return it
    // would close the whole submenu instead of just the field.
    if (target instanceof HTMLInputElement || key === 'ArrowRight') return
    const items = itemRefs.current.filter((item) => item !== null)
    const next = nextRovingIndex(key, target instanceof HTMLElement ? items.indexOf(target) : -1, items.length)
    if (key === 'Escape' || key === 'ArrowLeft') onBack()
    else if (next !== null) items[next]?.focus()
    else return
    // Reached only for keys handled above. Others, such as Enter on an item, keep their default
    // action.
    event.preventDefault()
  }

  function create(name: string) {
    // The field is no menu item that could close the menu on selection, so it is done here.
    parent.close()
    sections.create(name, openedFrom)
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it takes the keys of the menu and of the field inside it.
    <div ref={panelRef} onKeyDown={onKeyDown} className={cx(FLOATING_LOOK, 'w-56 py-1')}>
      <div role="menu" aria-label={CHAT_COLUMN_COPY.moveTo}>
        {targets.map((target, index) => (
          <MenuItem
            key={target.key}
            menu={menu}
            index={index}
            label={target.label}
            icon={<ChatIcon name="folder" />}
            checked={target.key === sections.current}
            onSelect={() => sections.pick(target, openedFrom)}
          />
        ))}
        <hr className="my-1 border-border" />
        {step !== 'naming' && (
          <MenuItem
            menu={{ ...menu, close() {} }}
            index={targets.length}
            label={CHAT_COLUMN_COPY.createSection}
            icon={<ChatIcon name="newSection" />}
            onSelect={() => setStep('naming')}
          />
        )}
      </div>
      {step === 'naming' && (
        <SectionNameField
          canCreate={sections.canCreate}
          onCreate={create}
          onLeave={() => setStep('left-naming')}
          onGrown={() => {
            // The message changes the height but not the step, so the layout effect doesn't run
            // again and the panel has to be placed here.
            if (panelRef.current && parent.menuRef.current)
              placeBeside(panelRef.current, anchor, parent.menuRef.current)
          }}
        />
      )}
    </div>
  )
}

type FieldProps = Pick<Sections, 'canCreate'> & {
  /**
   * Gets the name as typed, once canCreate has accepted it.
   */
  readonly onCreate: (name: string) => void
  readonly onLeave: () => void
  /** The message under the field has come or gone, and must not lie below the window's edge. */
  readonly onGrown: () => void
}

function SectionNameField({ canCreate, onCreate, onLeave, onGrown }: FieldProps) {
  const [name, setName] = useState('')
  // Set by a refused Enter and cleared by the next edit, so the message doesn't outlast the name
  // it is about.
  const [isRefused, setRefused] = useState(false)
  const errorId = useId()
  // The parent passes a new onGrown on each render. As an effect event it needn't be a dependency,
  // so the effect runs on mount and when the message comes or goes.
  const reportGrown = useEffectEvent(onGrown)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the message changes the height.
  useLayoutEffect(() => reportGrown(), [isRefused])

  function onKeyDown(event: KeyboardEvent) {
    // While an input method is composing, Enter and Escape belong to it: an Enter that accepts a
    // word must not create the section.
    if (event.nativeEvent.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return
    event.preventDefault()
    if (event.key === 'Escape') onLeave()
    else if (canCreate(name)) onCreate(name)
    else setRefused(true)
  }

  return (
    <div className="grid gap-1 px-1.5 py-0.5">
      <input
        type="text"
        aria-label={CHAT_COLUMN_COPY.sectionName}
        aria-invalid={isRefused}
        aria-describedby={isRefused ? errorId : undefined}
        placeholder={CHAT_COLUMN_COPY.sectionName}
        maxLength={SECTION_NAME_MAX_LENGTH}
        autoComplete="off"
        spellCheck={false}
        value={name}
        onChange={(event) => {
          setName(event.target.value)
          setRefused(false)
        }}
        onKeyDown={onKeyDown}
        className={cx(FIELD_CLASS, 'min-h-8 w-full')}
      />
      {isRefused && (
        <p id={errorId} role="alert" className="px-1 text-destructive type-caption">
          {CHAT_COLUMN_COPY.sectionNameTaken}
        </p>
      )}
    </div>
  )
}

/** To the right of the parent menu, or to its left where there is no room. */
function placeBeside(panel: HTMLElement, anchor: HTMLElement, parent: HTMLElement) {
  const { left, right } = parent.getBoundingClientRect()
  // Needs the panel's width plus a gap on either side. If the gap were 4, a 224 px panel beside a
  // parent ending at 780 would need 780 + 224 + 8 = 1012, so in a 1000 px window it goes to the
  // left.
  const fitsRight = right + panel.offsetWidth + 2 * GAP_PX <= window.innerWidth
  const x = fitsRight ? right + GAP_PX : left - GAP_PX - panel.offsetWidth
  placeMenuAt(panel, { x, y: anchor.getBoundingClientRect().top - RISE_PX })
}
