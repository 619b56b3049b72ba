import { File } from 'lucide-react'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { ErrorBoundary } from '../../../renderer/shared/layout/error-boundary'
import { lazyComponent } from '../../../renderer/shared/layout/lazy-component'
import { useLatest } from '../../../renderer/shared/use-latest'
import { ICON_PICKER_COPY } from '../../kit/icons/icon-picker-copy'
import { parseLeadingIcon } from '../../kit/icons/icon-value'
import { makeIcon } from '../../kit/icons/make-icon'
import type { ElementRef } from '../../kit/overlays/place-anchored-panel'
import { useToast } from '../../kit/overlays/toasts'
import { EDITOR_IMAGE_MESSAGES } from '../../kit/pictures/editor-image-rules'
import { captureException } from '../../runtime/failures/create-logger'
import { type IconPlacement, LeadingIconContent } from './leading-icon-content'

const PageIcon = makeIcon(File)
const TRIGGER_CLASS: Readonly<Record<IconPlacement, string>> = {
  title: 'size-7 any-pointer-coarse:-my-2 any-pointer-coarse:size-11',
}

/** A failed download is forgotten with the component, so each try takes a new one. */
function createIconPicker() {
  return lazyComponent(async () => (await import('../../kit/icons/icon-picker')).IconPicker)
}

type IconSlotProps = {
  /** The stored value. */
  readonly icon: string | null
  /** Of what the icon belongs to. */
  readonly name: string
  readonly canEdit: boolean
  /** Answers whether the icon was saved. `quiet`: the caller says it if not. */
  readonly onChange: (value: string | null, quiet?: boolean) => unknown
  readonly reveal: IconPlacement
  readonly upload?: { readonly kind: 'list' | 'task'; readonly ownerId: string }
}

/** The icon of a list or a task, and for those who may edit it the button that changes it. */
export function IconSlot({ icon, name, canEdit, onChange, reveal, upload }: IconSlotProps) {
  const triggerRef = useRef<HTMLButtonElement>(null)
  const { showToast } = useToast()
  const [Picker, setPicker] = useState(createIconPicker)
  const { isOpen, openingRef, toggle, close } = useOpenings(triggerRef)
  const leading = parseLeadingIcon(icon)
  const content = leading && <LeadingIconContent icon={leading} reveal={reveal} />
  if (!canEdit) {
    return leading && <span className="inline-grid size-7 shrink-0 place-items-center">{content}</span>
  }

  function choose(value: string | null) {
    close(true)
    if (value !== icon) void onChange(value)
  }
  /** The picker says a failure itself while it shows the upload. */
  async function choosePicture(src: string): Promise<boolean> {
    const opening = openingRef.current
    const isLanded = await Promise.resolve(onChange(src, true)).then(
      (answer) => answer !== false,
      () => false,
    )
    const isStillOpen = openingRef.current === opening
    if (isLanded && isStillOpen) close(true)
    if (!isLanded && !isStillOpen) showToast({ message: EDITOR_IMAGE_MESSAGES.failed, tone: 'error' })
    return isLanded
  }
  const label = (leading ? ICON_PICKER_COPY.change : ICON_PICKER_COPY.add)(name)
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it keeps clicks from the row or the header around it.
    // biome-ignore lint/a11y/useKeyWithClickEvents: see above.
    <span className="inline-flex shrink-0" onClick={(event) => event.stopPropagation()}>
      <button
        ref={triggerRef}
        type="button"
        aria-label={label}
        data-tip={label}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={toggle}
        className={cx(
          'grid place-items-center rounded-control -outline-offset-2 [app-region:no-drag] hover:bg-hover chosen:bg-selected',
          leading ? 'text-primary' : 'text-muted hover:text-primary',
          TRIGGER_CLASS[reveal],
        )}
      >
        {content ?? <PageIcon size={16} />}
      </button>
      {isOpen && (
        <IconPickerLoadBoundary
          onError={() => {
            close(true)
            setPicker(createIconPicker)
            showToast({ message: ICON_PICKER_COPY.loadFailed, tone: 'error' })
          }}
        >
          <Picker
            anchorRef={triggerRef}
            hasIcon={icon !== null && icon !== ''}
            onChoose={choose}
            onClose={close}
            {...(upload && { upload: { ...upload, choose: choosePicture } })}
            fallback={<IconPickerPending anchorRef={triggerRef} onClose={close} />}
          />
        </IconPickerLoadBoundary>
      )}
    </span>
  )
}

/** Tells one opening of the picker from the next, for an upload that ends late. */
function useOpenings(triggerRef: ElementRef) {
  const [opening, setOpening] = useState<number | null>(null)
  const count = useRef(0)
  const openingRef = useLatest(opening)
  const returnsFocus = useRef(false)
  useEffect(() => {
    if (opening !== null || !returnsFocus.current) return
    returnsFocus.current = false
    triggerRef.current?.focus()
  }, [opening, triggerRef])

  /** `byKey`: the focus goes back to the trigger. */
  function close(byKey: boolean) {
    returnsFocus.current = byKey
    setOpening(null)
  }
  function toggle() {
    if (opening !== null) return close(false)
    count.current += 1
    setOpening(count.current)
  }
  return { isOpen: opening !== null, openingRef, toggle, close }
}

type PendingProps = { readonly anchorRef: ElementRef; readonly onClose: (byKey: boolean) => void }

/** While the picker's code is on its way, its place can already be left. */
function IconPickerPending({ anchorRef, onClose }: PendingProps) {
  const latestClose = useLatest(onClose)
  useEffect(() => {
    const listening = new AbortController()
    const options = { capture: true, signal: listening.signal }
    window.addEventListener('keydown', ({ key }) => key === 'Escape' && latestClose.current(true), options)
    window.addEventListener(
      'pointerdown',
      ({ target }) => {
        if (!(target instanceof Node && anchorRef.current?.contains(target))) latestClose.current(false)
      },
      options,
    )
    return () => listening.abort()
  }, [anchorRef, latestClose])
  return null
}

type BoundaryProps = { readonly onError: () => void; readonly children: ReactNode }

function IconPickerLoadBoundary({ onError, children }: BoundaryProps) {
  return (
    <ErrorBoundary
      fallback={() => null}
      onError={(error) => {
        captureException(error, { tags: { surface: 'tasks.icon-picker' } })
        onError()
      }}
    >
      {children}
    </ErrorBoundary>
  )
}
