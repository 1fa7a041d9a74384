/** The look of the boxes that choose rows. In the accent, a whole column of them would be the loudest thing of a table. */
export const QUIET_BOX = 'not-hover:data-[state=unchecked]:border-label-tertiary'
