/*
 * Tells the cards inside a provider where their figures come from, and draws that as small marks
 * with tooltips. The provider boils its props down to one value in a context: either a calculation
 * with the systems it rests on, or a connector with its account and file. The row of marks takes
 * connectors and calculation from its caller but reads account and file from the context, so it
 * has to be drawn inside the same provider as the card.
 */
import { Plug } from 'lucide-react'
import { createContext, type ReactNode, useContext, useMemo } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { isMonochromeIcon } from '../../../../renderer/shared/icons/is-monochrome-icon'
import { Tooltip } from '../../../kit/overlays/tooltip'
import { type DerivedProvenance, derivedHoverText, extractDerivedProvenance } from '../../data/derived/derived-payload'
import { connectorDisplayName, presentationForKey } from '../presentation'

const UPLOADED_FILE_LABEL = 'Uploaded file'

export interface CardAccount {
  /** A connector type. */
  readonly connector: string
  readonly name: string
}

/** Where a card's figures come from. */
interface CardSources {
  /** Connector types, in drawing order. */
  readonly connectors: readonly string[]
  readonly derived: DerivedProvenance | null
  /**
   * Names the mark of its own connector type alone. A Shopify account beside a Klaviyo connector
   * leaves the mark at "Source: Klaviyo".
   */
  readonly account: CardAccount | null
  /** The connector of the uploaded file that the figures were read from. */
  readonly fileOrigin: string | null
}

/**
 * Both the context's default and the base for calculated figures, so a card outside any provider
 * shows no marks.
 */
const NO_SOURCES: CardSources = { connectors: [], derived: null, account: null, fileOrigin: null }
const CardSourceConnectorsContext = createContext(NO_SOURCES)

export function useCardSources(): CardSources {
  return useContext(CardSourceConnectorsContext)
}

interface CardSourceConnectorsProviderProps {
  /** A connector type. */
  readonly connector?: string | null | undefined
  /**
   * Wins over what `provenanceOf` may hold.
   */
  readonly derived?: DerivedProvenance | null | undefined
  /** A payload that can say how it was calculated. */
  readonly provenanceOf?: unknown
  readonly account?: CardAccount | null | undefined
  readonly fileOrigin?: string | null | undefined
  readonly children: ReactNode
}

/** Says where the figures of the cards inside it come from. With nothing given, they show no marks. */
export function CardSourceConnectorsProvider({
  connector = null,
  derived = null,
  provenanceOf,
  account = null,
  fileOrigin = null,
  children,
}: CardSourceConnectorsProviderProps) {
  // Keeps the value's identity until a prop changes, so that readers of the context don't render
  // again for nothing. Props are compared by identity: a payload built anew on every render
  // defeats this.
  const sources = useMemo((): CardSources => {
    const provenance = derived ?? extractDerivedProvenance(provenanceOf)
    // A calculated figure names its systems, not one account.
    if (provenance) return { ...NO_SOURCES, connectors: provenance.basis, derived: provenance }
    // An empty connector counts as none. The account is kept even if its type differs, as the
    // marks compare the two later.
    return { connectors: connector ? [connector] : [], derived: null, account, fileOrigin }
  }, [connector, derived, provenanceOf, account, fileOrigin])
  // An inner provider replaces the outer one's value as a whole. Nothing is merged, so what it
  // isn't given is gone for the cards inside it.
  return <CardSourceConnectorsContext value={sources}>{children}</CardSourceConnectorsContext>
}

interface CardSourceMarksProps {
  readonly connectors: readonly string[]
  readonly derived?: DerivedProvenance | null
}

/**
 * Connectors serve as keys and must not repeat. They are props, not read from the context, so that
 * a title can leave them out and still get the mark of the file.
 */
export function CardSourceMarks({ connectors, derived = null }: CardSourceMarksProps) {
  const { account, fileOrigin } = useCardSources()
  // An account by itself draws nothing, since it needs a connector to stand on.
  if (connectors.length === 0 && !derived && !fileOrigin) return null
  return (
    <span className="flex shrink-0 items-center gap-1.5">
      {connectors.map((connector) => (
        <ConnectorSourceMark
          key={connector}
          connector={connector}
          account={account?.connector === connector ? account : null}
        />
      ))}
      {fileOrigin && (
        <FileOriginMark
          name={connectorDisplayName(fileOrigin)}
          iconPath={presentationForKey(fileOrigin)?.iconPath ?? null}
        />
      )}
      {derived && <DerivedPill derived={derived} />}
    </span>
  )
}

interface ConnectorSourceMarkProps {
  readonly connector: string
  readonly account: CardAccount | null
}

function ConnectorSourceMark({ connector, account }: ConnectorSourceMarkProps) {
  const name = connectorDisplayName(connector)
  // "Shopify · Tidewell EU" with an account. Without one, the tooltip says "Klaviyo" and screen
  // readers hear "Source: Klaviyo".
  const label = account ? `${name} · ${account.name}` : name
  return (
    <SourceMark tip={label} label={account ? label : `Source: ${name}`} className="w-6 pointer-coarse:w-11">
      <SourceIcon path={presentationForKey(connector)?.iconPath ?? null} />
    </SourceMark>
  )
}

interface FileOriginMarkProps {
  readonly name: string
  readonly iconPath: string | null
}

function FileOriginMark({ name, iconPath }: FileOriginMarkProps) {
  // Reads as "Google Drive · Uploaded file". The visible words are hidden from screen readers, as
  // the label has them already.
  const label = `${name} · ${UPLOADED_FILE_LABEL}`
  return (
    <SourceMark tip={label} label={label} className="gap-1 px-1 text-secondary type-caption">
      <SourceIcon path={iconPath} />
      <span aria-hidden>{UPLOADED_FILE_LABEL}</span>
    </SourceMark>
  )
}

function DerivedPill({ derived }: { readonly derived: DerivedProvenance }) {
  const label = derivedHoverText(derived)
  return (
    <SourceMark tip={label} label={label} className="text-secondary type-caption">
      <span aria-hidden className="rounded-full border border-edge border-dashed px-1.5">
        derived
      </span>
    </SourceMark>
  )
}

interface SourceMarkProps {
  readonly tip: string
  readonly label: string
  readonly className: string
  readonly children: ReactNode
}

/**
 * One focusable mark with a tooltip. Its label stands for everything inside, so children add no
 * names of their own.
 */
function SourceMark({ tip, label, className, children }: SourceMarkProps) {
  return (
    <Tooltip label={tip} tapToOpen describesTrigger={false}>
      <span
        role="img"
        aria-label={label}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: its tooltip is for those who use the keyboard, too.
        tabIndex={0}
        className={cx('inline-flex h-6 items-center justify-center rounded-tick pointer-coarse:h-11', className)}
      >
        {children}
      </span>
    </Tooltip>
  )
}

/** A connector that has no picture gets a plug. */
function SourceIcon({ path }: { readonly path: string | null }) {
  if (!path) return <Plug aria-hidden size={16} strokeWidth={1.5} className="shrink-0 text-secondary" />
  // The empty alt text leaves the naming to the mark around it. Icons of one colour are inverted
  // in the dark theme to stay visible.
  return <img src={path} alt="" className={cx('size-4 shrink-0', isMonochromeIcon(path) && 'dark:invert')} />
}
