/*
 * Puts the overlays on one slide of the sample deck, picked by the mode the page is in. Figures
 * that are printed but not in the review become highlight targets. Clicking or capturing one hands
 * it to onAdd, while a drawn region with several candidates, or one that means a picture, goes to
 * onRegionAnswer and can be shown with RegionAnswerNote. Text edits go straight to the review's
 * saveEdit. Notes about pictures lie over the slide in each mode.
 */
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { HighlightBindLayer } from '../../layers/highlight/highlight-bind-layer'
import { HIGHLIGHT_COPY } from '../../layers/highlight/highlight-copy'
import { HighlightMarqueeLayer } from '../../layers/highlight/highlight-marquee-layer'
import { type HighlightTarget, highlightTargetKey } from '../../layers/highlight/highlight-target'
import { NonFillableNoteLayer } from '../../layers/non-fillable-notes'
import { SlideTextEditLayer } from '../../layers/text-edit/slide-text-edit-layer'
import { hasMarker, liveTextOf, slideRectOf, textRectOf } from './deck-layout'
import { type DeckSpot, isInReview } from './deck-rows'
import { DECK_ID, SAMPLE_DECK } from './sample-deck'
import type { useSampleReview } from './use-sample-review'

/**
 * 'decide' binds on a quiet layer, 'mark' offers a spot and adds the marquee, and 'edit' replaces
 * both with the text editor.
 */
export type ReviewLayer = 'decide' | 'edit' | 'mark'
/** What a drawn region has led to, when it wasn't one figure. */
export type RegionAnswer =
  | { readonly kind: 'choices'; readonly targets: readonly HighlightTarget[] }
  | { readonly kind: 'refusal'; readonly message: string }

/**
 * Keyed by image id across the whole deck, so two slides must not share an image id: the later one
 * would win.
 */
const RECOURSES = new Map(SAMPLE_DECK.flatMap(({ images }) => images.map(({ id, recourse }) => [id, recourse])))

interface ReviewLayersProps {
  readonly review: ReturnType<typeof useSampleReview>
  readonly slideIndex: number
  readonly layer: ReviewLayer
  readonly onAdd: (target: HighlightTarget) => void
  /**
   * Gets choices or a refusal only. A single captured target goes to onAdd instead.
   */
  readonly onRegionAnswer: (answer: RegionAnswer | null) => void
}

/** What lies over a slide besides the boxes of its spots. */
export function ReviewLayers({ review, slideIndex, layer, onAdd, onRegionAnswer }: ReviewLayersProps) {
  const slide = SAMPLE_DECK[slideIndex]
  // An index outside the deck draws nothing.
  if (!slide) return null
  const { changes } = review
  const targets = missedTargets(review).filter((target) => target.slideIndex === slideIndex)
  // A picture without a place, such as 'email-logo', keeps its note with a null box, but is left
  // out of the marquee's image regions below.
  const notes = slide.images.map(({ id: elementId, place }) => ({
    elementId,
    slideIndex,
    boundingBox: place ? slideRectOf(place) : null,
  }))
  // A text with an edit is passed with its original wording, and the edit travels beside it in
  // editsByObjectId. The other texts are passed as they read live.
  return (
    <>
      {layer !== 'edit' && (
        <HighlightBindLayer
          targets={targets}
          onSelect={onAdd}
          quiet={layer === 'decide'}
          activation={layer === 'decide' ? 'bind' : 'offer-spot'}
        />
      )}
      {layer === 'edit' && (
        <SlideTextEditLayer
          key={slide.id}
          elements={slide.texts.map((element) => ({
            objectId: element.id,
            text: changes.edits[element.id] ? element.text : liveTextOf(element, changes),
            boundingBox: textRectOf(element, changes),
            hasMarker: hasMarker(element, changes),
          }))}
          presentationId={DECK_ID}
          editsByObjectId={changes.edits}
          onSaveEdit={(objectId, _before, after) => review.saveEdit(objectId, after)}
        />
      )}
      {layer === 'mark' && (
        <HighlightMarqueeLayer
          {...{ targets, slideIndex }}
          imageRegions={notes.flatMap(({ boundingBox }) => (boundingBox ? [{ slideIndex, boundingBox }] : []))}
          onCapture={onAdd}
          onChoices={(choices) => onRegionAnswer({ kind: 'choices', targets: choices })}
          onImageRefusal={(message) => onRegionAnswer({ kind: 'refusal', message })}
        />
      )}
      <NonFillableNoteLayer notes={notes} visualByElementId={RECOURSES} />
    </>
  )
}

type RegionAnswerProps = {
  readonly answer: RegionAnswer
  readonly onPick: (target: HighlightTarget) => void
  readonly onCancel: () => void
}

export function RegionAnswerNote({ answer, onPick, onCancel }: RegionAnswerProps) {
  // A refusal offers nothing to pick, so it is only announced.
  if (answer.kind === 'refusal') return <p role="alert">{answer.message}</p>
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset belongs into a form.
    <div role="group" aria-label={HIGHLIGHT_COPY.marqueeChoicesLabel} className="flex flex-wrap items-center gap-2">
      <p>{HIGHLIGHT_COPY.marqueeChoicesHint}</p>
      {answer.targets.map((target) => (
        <FoundationButton key={highlightTargetKey(target)} size="sm" onClick={() => onPick(target)}>
          {target.text}
        </FoundationButton>
      ))}
      <FoundationButton size="sm" onClick={onCancel}>
        {HIGHLIGHT_COPY.marqueeChoicesCancel}
      </FoundationButton>
    </div>
  )
}

/** The figure that a target stands for. */
export function figureIdOf(review: ReturnType<typeof useSampleReview>, target: HighlightTarget): string | undefined {
  // Compared by key, because targetOf builds a new object on each call and identity would never
  // match. Undefined if no printed spot has the key.
  const key = highlightTargetKey(target)
  return review.printed.find((spot) => highlightTargetKey(targetOf(spot)) === key)?.figure.id
}

function missedTargets({ printed, session }: ReturnType<typeof useSampleReview>): readonly HighlightTarget[] {
  return printed.filter((spot) => !isInReview(spot, session)).map(targetOf)
}

function targetOf({ figure, element, rect, slideIndex }: DeckSpot): HighlightTarget {
  // indexOf compares by identity, so the spot must carry the very object from element.figures; a
  // copy would give -1. For 'visits-social', the second figure of its text, it gives 1.
  const figureIndex = element.figures.indexOf(figure)
  // A table cell is located by row and column, other texts by the figure's position within the
  // text. A target has one or the other, not both.
  return {
    objectId: element.id,
    slideIndex,
    boundingBox: rect,
    text: figure.find,
    defaultDisposition: 'bind',
    ...(element.cell ? { cellLocation: element.cell } : { subRun: { kind: 'figure', lineIndex: 0, figureIndex } }),
  }
}
