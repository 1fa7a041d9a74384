/** All that the engine follows at a press. Links in drawings may have a namespace for their address, and formulas can be links. */
export const LINKS = 'a[*|href], area[href], math[href], math [href]'
