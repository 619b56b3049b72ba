import { useId } from 'react'
import { Button } from '../../../shared/controls/button'
import { IconButton } from '../../../shared/controls/icon-button'
import { cx } from '../../../shared/cx'
import { Switch } from '../../../shared/fields/switch'
import { TaskIcon } from '../../common/task-icon'
import { PickerCard } from '../../pickers/picker-card'
import { useOpenMenu } from '../../pickers/use-open-menu'
import { BOARD_SETTINGS_COPY, FIELD_ICON, FIELD_LABEL, pronounceLabel, showFieldLabel } from './board-copy'
import { type BoardLayoutControl, CARD_FIELD_KEYS, type CardField } from './board-layout'

/** Which fields the cards show, and which of them stands out. */
export function BoardSettings({ control }: { control: BoardLayoutControl }) {
  const menu = useOpenMenu<'settings'>()
  const { on, pronounced } = control.layout.fields
  return (
    <>
      <IconButton label={BOARD_SETTINGS_COPY.button} {...menu.triggerProps('settings')}>
        <TaskIcon name="gear" />
      </IconButton>
      {menu.card && (
        <PickerCard {...menu.card} label={BOARD_SETTINGS_COPY.button} width="w-72" staysOnScroll>
          <section aria-label={BOARD_SETTINGS_COPY.cardFields} className="px-3.5 pt-3 pb-2">
            <h2 className="type-strong">{BOARD_SETTINGS_COPY.cardFields}</h2>
            <p className="text-muted type-caption">{BOARD_SETTINGS_COPY.starHint}</p>
            <fieldset aria-label={BOARD_SETTINGS_COPY.cardFields} className="mt-2">
              {CARD_FIELD_KEYS.map((field) => (
                <CardFieldRow
                  key={field}
                  field={field}
                  on={on[field]}
                  starred={pronounced === field}
                  onToggle={() => control.toggleField(field)}
                  onStar={() => control.starField(field)}
                />
              ))}
            </fieldset>
          </section>
          <div className="border-border border-t p-1">
            <Button variant="quiet" size="small" disabledReason={BOARD_SETTINGS_COPY.customizeOff}>
              <TaskIcon name="sliders" />
              {BOARD_SETTINGS_COPY.customize}
            </Button>
          </div>
        </PickerCard>
      )}
    </>
  )
}

type CardFieldRowProps = {
  readonly field: CardField
  readonly on: boolean
  readonly starred: boolean
  readonly onToggle: () => void
  readonly onStar: () => void
}

function CardFieldRow({ field, on, starred, onToggle, onStar }: CardFieldRowProps) {
  const switchId = useId()
  const label = FIELD_LABEL[field]
  return (
    <div className={cx('flex min-h-9 items-center gap-2', !on && 'text-muted')}>
      <TaskIcon name={FIELD_ICON[field]} className={cx('size-4', on && 'text-secondary')} />
      <span className="grow">{label}</span>
      <IconButton
        label={pronounceLabel(label)}
        size="icon-small"
        data-tip={on ? BOARD_SETTINGS_COPY.starOn : BOARD_SETTINGS_COPY.starOff}
        aria-pressed={starred}
        disabled={!on}
        onClick={onStar}
        className={cx(!on && 'invisible')}
      >
        <TaskIcon name="star" className={cx('size-3.5', starred && 'fill-current')} />
      </IconButton>
      <label htmlFor={switchId} className="sr-only">
        {showFieldLabel(label)}
      </label>
      <Switch id={switchId} checked={on} onChange={onToggle} />
    </div>
  )
}
