import { type PersonOption, PersonPicker, type PersonPickerProps } from './person-picker'

/** A task has one assignee at most, so both members are written. */
export type AssigneePatch = { readonly assigneeUserId: string | null; readonly assigneeAgentId: string | null }

type AssigneePickerProps = Pick<PersonPickerProps, 'anchorRef' | 'open' | 'onClose' | 'ariaLabel' | 'testIdPrefix'> & {
  readonly assigned: AssigneePatch
  readonly users: readonly PersonOption[]
  readonly agents: readonly PersonOption[]
  readonly onChange: (assigned: AssigneePatch) => void
}

/** Gives a task to a person or an agent. Choosing the present one again leaves it to nobody. */
export function AssigneePicker({ assigned, onChange, ...picker }: AssigneePickerProps) {
  const { assigneeUserId: userId, assigneeAgentId: agentId } = assigned
  return (
    <PersonPicker
      {...picker}
      selectedUserIds={new Set(userId === null ? [] : [userId])}
      selectedAgentIds={new Set(agentId === null ? [] : [agentId])}
      onToggleUser={(id, on) => onChange({ assigneeUserId: on ? id : null, assigneeAgentId: null })}
      onToggleAgent={(id, on) => onChange({ assigneeUserId: null, assigneeAgentId: on ? id : null })}
      closeOnPick
    />
  )
}
