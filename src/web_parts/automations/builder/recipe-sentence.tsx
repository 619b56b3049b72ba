import { Pill } from '../../../renderer/shared/controls/pill'
import { cx } from '../../../renderer/shared/cx'
import { type RecipeKeys, sentenceParts } from '../recipe/recipe-words'

/** What a rule does, in one sentence. */
export function RecipeSentence({ className, ...keys }: RecipeKeys & { readonly className?: string }) {
  return (
    <p className={cx('flex flex-wrap items-center gap-x-1.5 gap-y-1 text-secondary', className)}>
      {sentenceParts(keys).map(({ word, label, tone }, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the parts have no identity but their place.
        <span key={at} className="inline-flex min-w-0 items-center gap-1.5">
          {word} <Pill tone={tone}>{label}</Pill>
        </span>
      ))}
    </p>
  )
}
