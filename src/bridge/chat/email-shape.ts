/** No blanks, one at sign, and a dot inside the domain. The lookahead keeps a long near miss linear. */
export const EMAIL_SHAPE = /^[^\s@]+@(?=[^\s@]+$).+\..+$/
