import { foundationButtonClassName } from '../../../kit/controls/foundation-button'
import { CardTitle } from '../../charts/card/card-title'
import { ChatCard } from '../../charts/card/chat-card'
import type { A2uiVariantComponent, A2uiVariantOption } from '../../spec/planning/draw-plan'
import { A2UI_VARIANT_COPY, A2UI_VARIANT_LABELS } from './variant-copy'

type A2uiDrawQuestionProps = {
  readonly title: string
  /** Why the data can't be drawn as the board says. */
  readonly reason: string
  readonly options: readonly A2uiVariantOption[]
  readonly onChoose: (component: A2uiVariantComponent) => void
}

/** Asks how to show a card. */
export function A2uiDrawQuestion({ title, reason, options, onChoose }: A2uiDrawQuestionProps) {
  return (
    <ChatCard>
      <div className="p-4">
        <CardTitle>{title}</CardTitle>
        <p className="text-secondary">{reason}</p>
        {/* biome-ignore lint/a11y/useSemanticElements: a fieldset can't stand in a card of this look. */}
        <div role="group" aria-label={`How to show ${title}`} className="mt-3 grid gap-2">
          {recommendedFirst(options).map((option) => (
            <button
              key={option.component}
              type="button"
              onClick={() => onChoose(option.component)}
              className={`${foundationButtonClassName({ tone: option.recommended ? 'primary' : 'neutral' })} min-h-11! flex-col items-start! gap-0! whitespace-normal py-2! text-left`}
            >
              <span>{A2UI_VARIANT_LABELS[option.component]}</span>
              {[option.recommended && A2UI_VARIANT_COPY.recommended, option.surfaceNote, option.oneWayNote].map(
                (line) =>
                  line && (
                    <span key={line} className="type-caption">
                      {line}
                    </span>
                  ),
              )}
            </button>
          ))}
        </div>
      </div>
    </ChatCard>
  )
}

function recommendedFirst(options: readonly A2uiVariantOption[]): readonly A2uiVariantOption[] {
  return options.toSorted((a, b) => Number(b.recommended) - Number(a.recommended))
}
