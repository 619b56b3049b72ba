/*
 * Draws a horizontally scrolling row of project buttons, and a small dot that marks a project by
 * colour alone. Card and dot get their colour from the same call on the project's id, so a project
 * looks alike in both. Nothing here holds state: a click reports the project's id to the parent,
 * and the pressed look moves once the parent passes that id back as `currentId`.
 */
import { spaceLetter } from '../../../bridge/tasks/space-tree'
import { cx } from '../../shared/cx'
import { clientDotClass } from '../../shared/faces/client-dot-class'
import type { ViewProject } from '../data/inbox-data'
import { sinceWords } from '../rows/row-text'
import { VIEWS_COPY } from './views-copy'

type Props = {
  readonly projects: readonly ViewProject[]
  /**
   * Null, or an id that isn't in `projects`, leaves all cards unpressed.
   */
  readonly currentId: string | null
  readonly today: string
  readonly onChoose: (projectId: string) => void
}

export function ProjectCards({ projects, currentId, today, onChoose }: Props) {
  // An empty `ul` would still carry its label, so without projects nothing is rendered.
  if (projects.length === 0) return null
  return (
    <ul
      aria-label={VIEWS_COPY.projects}
      className="flex gap-2 overflow-x-auto not-hover:[scrollbar-color:transparent_transparent]!"
    >
      {projects.map((project) => (
        <li key={project.id} className="min-w-36 max-w-56 shrink-0">
          <button
            type="button"
            aria-pressed={project.id === currentId}
            onClick={() => onChoose(project.id)}
            className="flex min-h-13 w-full items-center gap-2.5 rounded-card border border-border bg-surface py-1.5 pr-3 pl-2.5 text-left -outline-offset-2 transition-colors duration-80 hover:bg-subtle chosen:border-primary"
          >
            <span
              aria-hidden
              className={cx(
                'grid size-7 shrink-0 place-items-center rounded-control text-page type-strong',
                clientDotClass(project.id),
              )}
            >
              {spaceLetter(project.name)}
            </span>
            <span className="grid grid-cols-1">
              <span dir="auto" data-tip-cut className="truncate type-strong">
                {project.name}
              </span>{' '}
              <span className="truncate font-normal! text-muted type-caption empty:hidden">
                {cardLine(project, today)}
              </span>
            </span>
          </button>
        </li>
      ))}
    </ul>
  )
}

export function ProjectDot({ project }: { readonly project: ViewProject }) {
  return <span aria-hidden className={cx('mx-1 size-2 shrink-0 rounded-full', clientDotClass(project.id))} />
}

/** "Bergen · 1y". */
function cardLine({ tag, since }: ViewProject, today: string): string {
  // A missing part drops out with its separator: "Bergen" without a `since` gives just "Bergen".
  // With neither part the result is an empty string, and the card's `empty:hidden` then takes the
  // line out of the layout.
  return [tag, since && sinceWords(since, today)].filter(Boolean).join(' · ')
}
