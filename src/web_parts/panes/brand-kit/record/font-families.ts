/** The Google Fonts families that decks can be rendered with. They are only named: none is loaded. */

const names = (list: string) => list.split(',').map((name) => name.trim())

/** Inter stands first, as the answer to a name that says nothing. */
const SANS_SERIF = names(`
  Inter, Inter Tight, Roboto, Roboto Condensed, Roboto Flex, Open Sans, Lato, Montserrat, Poppins, Raleway, Oswald,
  Source Sans 3, Work Sans, Nunito, Nunito Sans, Rubik, Manrope, DM Sans, Barlow, Barlow Condensed,
  Barlow Semi Condensed, Karla, Mulish, Figtree, Outfit, Plus Jakarta Sans, Space Grotesk, Archivo, Archivo Narrow,
  Public Sans, IBM Plex Sans, IBM Plex Sans Condensed, Fira Sans, Fira Sans Condensed, PT Sans, PT Sans Narrow,
  Noto Sans, Noto Sans Display, Libre Franklin, Josefin Sans, Quicksand, Cabin, Titillium Web, Ubuntu, Ubuntu Sans,
  Exo 2, Heebo, Assistant, Asap, Catamaran, Dosis, Hind, Overpass, Questrial, Sora, Syne, Urbanist, Lexend,
  Lexend Deca, Epilogue, Red Hat Display, Red Hat Text, Schibsted Grotesk, Instrument Sans, Geist, Chivo, Jost,
  Onest, Albert Sans, Be Vietnam Pro, Commissioner, Familjen Grotesk, Golos Text, Gabarito, Hanken Grotesk,
  Maven Pro, Signika, Signika Negative, Prompt, Kanit, Saira, Saira Condensed, Encode Sans, Encode Sans Condensed,
  Alexandria, Bricolage Grotesque, Wix Madefor Display, Wix Madefor Text, Tomorrow, Rethink Sans, Mukta, Rajdhani,
  M PLUS Rounded 1c, Varela Round, Arimo, Carlito, Oxygen, Yantramanav, Khand, Sarabun, Mada, Almarai,
  Darker Grotesque, Antonio`)
/**
 * `names` splits at commas and trims, so the line breaks in the template vanish. A trailing comma
 * would add an empty name. Tinos, Caladea and Gelasio are also targets in `METRIC_ALIASES`, so
 * dropping one here would leave its aliases pointing outside the lists.
 */
const SERIF = names(`
  Lora, Merriweather, Playfair Display, PT Serif, Noto Serif, Source Serif 4, Libre Baskerville, EB Garamond,
  Cormorant Garamond, Crimson Text, Bitter, Roboto Slab, Zilla Slab, IBM Plex Serif, Spectral, Fraunces, Newsreader,
  Libre Caslon Text, Bodoni Moda, Tinos, Caladea, Gelasio`)
const DISPLAY = names(
  'Bebas Neue, Anton, Abril Fatface, Alfa Slab One, Righteous, Lobster, Pacifico, Caveat, Comic Neue',
)
/**
 * Cousine stands in for both Courier names and Inconsolata for Consolas, so the aliases depend on
 * these two.
 */
const MONOSPACE = names(
  'Roboto Mono, JetBrains Mono, IBM Plex Mono, Source Code Pro, Fira Code, Space Mono, Inconsolata, Cousine',
)

/**
 * Each target in `METRIC_ALIASES` appears in one of these groups: Carlito, Arimo and Open Sans
 * under `sans`, for example. Keep that true when editing either. The order within `sans` matters
 * as well, since its first name is the fallback.
 */
export const FONT_FAMILIES = { sans: SANS_SERIF, serif: SERIF, display: DISPLAY, monospace: MONOSPACE }

/** Office typefaces, and the families that stand in for them. */
export const METRIC_ALIASES = {
  Calibri: 'Carlito',
  Cambria: 'Caladea',
  Arial: 'Arimo',
  Helvetica: 'Arimo',
  'Helvetica Neue': 'Arimo',
  Times: 'Tinos',
  'Times New Roman': 'Tinos',
  Courier: 'Cousine',
  'Courier New': 'Cousine',
  Georgia: 'Gelasio',
  Consolas: 'Inconsolata',
  'Segoe UI': 'Open Sans',
  'Comic Sans MS': 'Comic Neue',
}
