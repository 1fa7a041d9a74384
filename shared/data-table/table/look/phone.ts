/** Of what phones don't draw: columns, and parts of rows. */
export const PHONE_HIDDEN_CLASS = 'max-md:hidden'
export const PHONE_ONLY_CLASS = 'md:hidden'
