/**
 * Where tests over random histories start. It is fixed, so that a commit passes or fails the same way every time.
 * `SEED=123` repeats the seed that a failure printed, and `SEED=random` explores new histories.
 */
export const FIRST_SEED = process.env.SEED === 'random' ? Math.ceil(Math.random() * 1e9) : Number(process.env.SEED ?? 1)
