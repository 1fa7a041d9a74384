export { ColorSwatchRow, type ColorSwatchRowProps, type PresetColor } from './color-swatch-row'
export { OpacitySlider, type OpacitySliderProps } from './opacity-slider'
export { Swatch, type SwatchProps } from './swatch'
