import { Button } from '../../../../../renderer/shared/controls/button'
import { isFirstClick } from '../../../../../renderer/shared/controls/is-first-click'

type ChoiceAction = { readonly label: string; readonly onChoose: () => void; readonly primary: boolean }

/**
 * A press with the mouse doesn't take the focus: a cell that is being typed into would lose it, and save its draft
 * before the choice runs.
 */
export function ChoiceButtons({ actions }: { readonly actions: readonly ChoiceAction[] }) {
  return (
    <div className="flex flex-wrap justify-end gap-2">
      {actions.map(({ label, onChoose, primary }) => (
        <Button
          key={label}
          variant={primary ? 'primary' : 'secondary'}
          size="small"
          onMouseDown={(event) => event.preventDefault()}
          onClick={(event) => isFirstClick(event) && onChoose()}
        >
          {label}
        </Button>
      ))}
    </div>
  )
}
