import { type ComponentType, createContext, type ReactNode, useContext } from 'react'

/** What a card's frame and title read from the layout around them, each with the provider that sets it as `value`. */

const CardWidth = createContext(false)
/** Whether cards fill their container. Without it they keep the width of a chat bubble. */
export const ChatCardWidthProvider = CardWidth.Provider
export function useChatCardWide(): boolean {
  return useContext(CardWidth)
}

const CardFlat = createContext(false)
/** Whether a card has no frame of its own, because the section around it has one. */
export const ChatCardFlatProvider = CardFlat.Provider
export function useChatCardFlat(): boolean {
  return useContext(CardFlat)
}

const TileRowCell = createContext(false)
/** Whether a figure stands in a row of tiles, where it shrinks to fit. */
export const TileRowCellProvider = TileRowCell.Provider
export function useTileRowCell(): boolean {
  return useContext(TileRowCell)
}

const CardCorner = createContext<ReactNode>(null)
/** What the outermost card shows in its top right corner. */
export const ChatCardCornerProvider = CardCorner.Provider
export function useChatCardCorner(): ReactNode {
  return useContext(CardCorner)
}

const CardFooter = createContext<ReactNode>(null)
/** What a card shows after its content. */
export const ChatCardFooterProvider = CardFooter.Provider
export function useChatCardFooter(): ReactNode {
  return useContext(CardFooter)
}

/** With "heading-marks" the heading above a card shows its source marks too. */
export type CardTitleHidden = boolean | 'heading-marks'
const TitleHidden = createContext<CardTitleHidden>(false)
/** Whether a card's title is there for screen readers only. */
export const CardTitleHiddenProvider = TitleHidden.Provider
export function useCardTitleHidden(): CardTitleHidden {
  return useContext(TitleHidden)
}

const CroPresentation = createContext(false)
/** Whether cards use the concise form of store analytics. */
export const ShopifyCroPresentationProvider = CroPresentation.Provider
export function useShopifyCroPresentation(): boolean {
  return useContext(CroPresentation)
}

const FootnoteLines = createContext<readonly string[]>([])
/** The footnotes of the chart in a card, which its title shows. */
export const FootnoteLinesProvider = FootnoteLines.Provider
export function useFootnoteLines(): readonly string[] {
  return useContext(FootnoteLines)
}

/** Takes the lines of one chart by its id, and `null` when the chart goes away. */
export type FootnoteSink = (id: string, lines: readonly string[] | null) => void
const Sink = createContext<FootnoteSink | null>(null)
/** For whoever shows the footnotes of the charts inside it. */
export const FootnoteSinkProvider = Sink.Provider
export function useFootnoteSink(): FootnoteSink | null {
  return useContext(Sink)
}

export type LiveActionCardProps = {
  readonly mode: 'live'
  readonly actionId: string
  readonly fallbackTitle: string
  readonly readOnlyReason?: string
  readonly viewModeReason?: string
}
/** The parts of a board that somebody can act on. A board that is only read has none. */
export type A2uiLiveParts = { readonly ActionCard?: ComponentType<LiveActionCardProps> }
const LiveParts = createContext<A2uiLiveParts | null>(null)
/** @public */
export const A2uiLivePartsProvider = LiveParts.Provider
export function useA2uiLiveParts(): A2uiLiveParts | null {
  return useContext(LiveParts)
}
