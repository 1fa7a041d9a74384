/** Marks the element whose width decides whether collapsing buttons fold to their glyph. */
export const CONTROLS_CONTAINER_CLASS = 'orvek-controls-container'
export const CONTROLS_CONTAINER_NAME = 'orvek-controls'
/** A container query cannot read a variable, so `control-button.css` repeats this number. */
export const CONTROLS_COLLAPSE_BELOW_REM = 48
export const COLLAPSE_WHEN_NARROW = { collapse: 'container-narrow' } as const
