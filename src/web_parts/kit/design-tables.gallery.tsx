/*
 * Lays the design values out as specimens: a row of swatches for each palette, then the badge
 * tones and the text styles. The lists come from `colors` and `tw`, so an entry added there
 * appears here without a change.
 */
import { cx } from '../../renderer/shared/cx'
import { Specimen } from '../../renderer/shared/gallery/specimen'
import { colors, tw, typography } from './design-tables'

/**
 * Brings every source to pairs of name and colour. The chart series go by rank, through the CSS
 * variable, and not by their hex values: `amber`, second in the list, is painted with
 * `--chart-series-1`.
 */
const PALETTES = {
  'Status tints': Object.entries(colors.statusTint).map(([name, color]) => ({ name, color })),
  'Named status colours': colors.statusNamedColors,
  'Label colours': colors.labelPalette,
  'Chart series, in this theme': colors.chartSeriesPalette.map(({ key }, rank) => ({
    name: key,
    color: `rgb(var(--chart-series-${rank}))`,
  })),
}

export const TITLE = 'Kit design tables'

export function Section() {
  return (
    <>
      {Object.entries(PALETTES).map(([title, swatches]) => (
        <Specimen key={title} title={title}>
          {swatches.map(({ name, color }) => (
            <span key={name} style={typography.caption} className="flex items-center gap-1.5 text-xs">
              <span style={{ backgroundColor: color }} className="size-4 rounded-tick" />
              {name}
            </span>
          ))}
        </Specimen>
      ))}
      <Specimen title="Badge tones">
        {Object.entries(tw.badgeTone).map(([name, tone]) => (
          <span key={name} className={cx('rounded-full px-2 type-caption', tone)}>
            {name}
          </span>
        ))}
      </Specimen>
      <Specimen title="Text styles">
        {Object.entries(tw.typography).map(([name, style]) => (
          <span key={name} className={style}>
            {name}
          </span>
        ))}
      </Specimen>
    </>
  )
}
