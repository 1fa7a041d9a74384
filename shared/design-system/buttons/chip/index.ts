export { CHIP_TONES, Chip, type ChipProps, type ChipTone } from './chip'
export { ChipSet, type ChipSetProps } from './chip-set'
