/*
 * Shows what `workspaceInitial` makes of the name in a small tile that screen readers skip.
 */
import { workspaceInitial } from './name-initials'

export function WorkspaceTile({ name }: { name: string }) {
  return (
    <span
      aria-hidden
      className="type-caption grid size-6 shrink-0 place-items-center rounded-control bg-dark text-on-dark"
    >
      {workspaceInitial(name)}
    </span>
  )
}
