import type { A2uiBoundSource } from '../../../src/web_parts/board/contract/bound-answer'
import type { A2uiBenchmarkKind } from '../../../src/web_parts/board/contract/control-values'
import type { ResolvedControl, ResolvedControls } from '../../../src/web_parts/board/contract/resolved-controls'
import type { A2uiNode } from '../../../src/web_parts/board/contract/surface-spec'
import type { Caller } from '../route'
import type { PlatformState } from '../state'
import type { Days } from './shop/shop-ledger'

/** One source of boards, exported as `SOURCE` by a file in `sources`. */
export type BoardSource = {
  /** "shopify.orders". */
  readonly id: string
  readonly read: (read: BoardRead) => A2uiBoundSource | Promise<A2uiBoundSource>
}

/** What an entry of a board asks for. */
export type BoardRead = {
  readonly state: PlatformState
  readonly caller: Caller
  readonly params: Readonly<Record<string, unknown>>
  /** Those of the control that the entry follows, else those of its params, else the last 28 days. */
  readonly days: Days
  /** The earlier days to compare with. */
  readonly benchmark: (Days & { readonly kind: A2uiBenchmarkKind }) | null
  /** The resolved controls that the entry follows. */
  readonly controls: ResolvedControls
  /** The components that show the entry. */
  readonly nodes: readonly A2uiNode[]
}

export function bound(data: unknown): A2uiBoundSource {
  return { ok: true, data }
}

/** `error` is a sentence, which stands in the card's place. */
export function failed(error: string): A2uiBoundSource {
  return { ok: false, error }
}

export function controlOf<Kind extends ResolvedControl['kind']>(controls: ResolvedControls, kind: Kind) {
  return Object.values(controls).find((control): control is Extract<ResolvedControl, { kind: Kind }> => {
    return control.kind === kind
  })
}
