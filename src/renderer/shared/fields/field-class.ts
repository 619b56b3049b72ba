/** For a field with a padding of its own. */
export const UNPADDED_FIELD_CLASS =
  'rounded-control border border-border bg-surface type-body text-primary outline-hidden transition-colors duration-80 placeholder:text-muted hover:border-edge focus:border-primary focus:ring-1 focus:ring-primary unusable:cursor-not-allowed unusable:border-border unusable:bg-subtle unusable:text-secondary aria-invalid:border-destructive aria-invalid:focus:ring-destructive any-pointer-coarse:min-h-11'

/** The classes of inputs and selects. The caller sets width and height: 36 px in forms, 32 px in bars. */
export const FIELD_CLASS = `${UNPADDED_FIELD_CLASS} px-3 py-1`
