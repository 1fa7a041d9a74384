import { ownValue } from '@quendal/kit/own-value'
import { Spinning } from './drawings'
import {
  TapTargetButton,
  TapTargetButtonForGroup,
  TapTargetButtonOutline,
  TapTargetButtonSolid,
  TapTargetButtonTransparent,
} from './looks'
import { resolveTapVariant, type TapVariant, useTapDefaultVariant, useTapSurface } from './surface'
import type { TapButtonProps, TapSolidColors } from './tap-props'

const UNFILLED_LOOKS = {
  transparent: TapTargetButtonTransparent,
  outline: TapTargetButtonOutline,
  group: TapTargetButtonForGroup,
}

/** The tones that mean the same as a glyph's colour and as a fill. */
const FILL_TONES = ['primary', 'destructive', 'success', 'warning']

export interface TapWrapProps extends TapButtonProps, TapSolidColors {
  variant?: TapVariant
  spinning?: boolean
  /** Stored pages give it; it does nothing. */
  colored?: boolean
}

/** A tap button in the given look, else in that of its surroundings. */
export function TapWrap({
  variant,
  spinning,
  colored: _,
  bgColor,
  iconColor,
  hoverBgColor,
  activeBgColor,
  tone,
  children,
  ...props
}: TapWrapProps) {
  const look = resolveTapVariant(variant, useTapDefaultVariant(), useTapSurface())
  const drawing = spinning ? <Spinning>{children}</Spinning> : children
  if (look === 'solid') {
    return (
      <TapTargetButtonSolid
        {...props}
        {...{ bgColor, iconColor, hoverBgColor, activeBgColor }}
        tone={FILL_TONES.find((fill) => fill === tone)}
      >
        {drawing}
      </TapTargetButtonSolid>
    )
  }
  const Look = ownValue(UNFILLED_LOOKS, look) ?? TapTargetButton
  return (
    <Look {...props} tone={tone}>
      {drawing}
    </Look>
  )
}
