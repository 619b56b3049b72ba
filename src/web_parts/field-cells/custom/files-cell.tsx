/*
 * Shows the files stored in a field as one button, with their number and the name of the first,
 * and lists them all in a popover. The stored value is read anew on each render, and the only
 * state is whether the popover is open. Nothing here writes to the field. An unreadable value
 * gives an error, and an empty one a dash.
 */
import { useRef, useState } from 'react'
import { formatSize } from '../../../bridge/format-size'
import { isSafeHttpUrl } from '../../../bridge/tasks/field-links'
import { readFilesValue, type StoredFile } from '../../../bridge/tasks/field-values'
import { Popover } from '../../kit/overlays/anchored-popover'
import type { CellProps } from './cell-edit'
import { CellError } from './cell-error'
import { OutsideLink } from './outside-link'

/**
 * The first text is joined straight to the field's name, hence its leading space: "Reports (no
 * files)".
 */
const FILES_COPY = { none: ' (no files)', dash: '—', unnamed: 'file' }

/** The files of a field, which can only be opened. */
export function FilesCell({ field, value: raw }: Pick<CellProps, 'field' | 'value'>) {
  const buttonRef = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  const { value: files, error } = readFilesValue(field, raw)
  if (error) return <CellError message={error} />
  // Null and an empty list are treated alike, as neither has a first file.
  const [first] = files ?? []
  if (!files || !first) {
    return (
      <span className="px-1.5 text-muted italic">
        <span className="sr-only select-none">{field.name + FILES_COPY.none}</span>
        <span aria-hidden>{FILES_COPY.dash}</span>
      </span>
    )
  }
  // With three files the button shows 3, the first name and "+2"; with one file the "+" part is
  // left out. The button is also the popover's anchor, so it has to stay rendered while the list
  // is open.
  return (
    <>
      <button
        ref={buttonRef}
        type="button"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
        className="flex min-h-7 min-w-0 items-center gap-1.5 rounded-control px-1.5 -outline-offset-2 hover:bg-hover any-pointer-coarse:min-h-11"
      >
        <span className="sr-only select-none">{field.name}: </span>
        <span className="shrink-0 rounded-full bg-subtle px-1.5 text-secondary tabular-nums type-caption">
          {files.length}
        </span>
        <span dir="auto" className="truncate">
          {nameOf(first)}
        </span>
        {files.length > 1 && <span className="shrink-0 text-secondary"> +{files.length - 1}</span>}
      </button>
      <Popover
        anchorRef={buttonRef}
        open={isOpen}
        onClose={() => setOpen(false)}
        align="start"
        ariaLabel={field.name}
        className="max-h-72 max-w-80 overflow-y-auto"
      >
        <ul>
          {files.map((file, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: one file may be attached twice.
            <li key={index} className="flex min-h-8 items-center gap-1.5 px-1.5 any-pointer-coarse:min-h-11">
              <FileLink file={file} />
              {typeof file.size === 'number' && (
                <span className="shrink-0 text-muted type-caption">({formatSize(file.size)})</span>
              )}
            </li>
          ))}
        </ul>
      </Popover>
    </>
  )
}

/**
 * Falls back to the bare name when isSafeHttpUrl turns the address down, so that such a stored
 * address never becomes an href.
 */
function FileLink({ file }: { readonly file: StoredFile }) {
  const name = nameOf(file)
  if (!isSafeHttpUrl(file.url)) return <span className="truncate">{name}</span>
  return (
    <OutsideLink
      href={file.url}
      data-tip={name}
      className="truncate text-accent underline underline-offset-2 hover:text-primary"
    >
      {name}
    </OutsideLink>
  )
}

/**
 * The stored name may be missing, empty or no string at all. Each of these gives "file", so a link
 * always has a text to click.
 */
const nameOf = ({ name }: StoredFile) => (typeof name === 'string' && name) || FILES_COPY.unnamed
