import { cx } from '../../../renderer/shared/cx'
import type { DashboardBrand } from '../charts/board-theme-props'

/** Each page colour hides the logo that is made for the other one. */
const VARIANTS = { 'light-page': 'dark:hidden', 'dark-page': 'hidden dark:block' }

/** The only logo is a light one: a light page gives it a dark ground. */
const ALONE = 'rounded-control bg-slab px-2 py-1 dark:bg-transparent dark:p-0'

type BrandLogoProps = {
  readonly src: string
  readonly alt: string
  readonly variant?: keyof typeof VARIANTS
  readonly isAlone?: boolean
}

export function DashboardBrandBand({ brand }: { readonly brand: DashboardBrand }) {
  const { logoUrl, logoDarkUrl } = brand
  const alt = brandLogoAlt(brand)
  return (
    <header className="flex min-h-12 items-center rounded-card border border-border bg-surface px-4 py-2">
      {logoUrl && <BrandLogo src={logoUrl} alt={alt} variant={logoDarkUrl ? 'light-page' : undefined} />}
      {logoDarkUrl && <BrandLogo src={logoDarkUrl} alt={alt} variant="dark-page" isAlone={!logoUrl} />}
    </header>
  )
}

function BrandLogo({ src, alt, variant, isAlone }: BrandLogoProps) {
  return (
    <img
      src={src}
      alt={alt}
      referrerPolicy="no-referrer"
      data-logo={variant}
      className={cx('h-7 max-w-60 object-contain object-left', isAlone ? ALONE : variant && VARIANTS[variant])}
    />
  )
}

/** `source` is where the brand was taken from, such as a website. */
const brandLogoAlt = ({ source }: DashboardBrand) => (source ? `Logo from ${source}` : 'Logo')
