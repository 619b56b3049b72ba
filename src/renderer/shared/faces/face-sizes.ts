/** Box and font size of an avatar, by its size in pixels. At 24, "MO" would touch the edge in the next font size. */
export const FACE_SIZES = {
  16: 'size-4 text-[0.625rem]',
  18: 'size-4.5 text-[0.625rem]',
  20: 'size-5 text-[0.625rem]',
  22: 'size-5.5 text-[0.625rem]',
  24: 'size-6 text-[0.6875rem]',
  28: 'size-7 text-xs',
  30: 'size-7.5 text-xs',
  32: 'size-8 text-xs',
  36: 'size-9 text-sm',
  38: 'size-9.5 text-sm',
  40: 'size-10 text-sm',
  52: 'size-13 text-base',
}
export type FaceSize = keyof typeof FACE_SIZES

/** Centres the initials in the box. */
export const INITIALS_CLASS =
  'grid shrink-0 select-none place-items-center whitespace-nowrap font-semibold leading-[1.1] tracking-tight'
