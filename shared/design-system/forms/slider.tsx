/*
 * Draws a Radix slider with a sized track, its filled range and a thumb for each value. The values
 * and handlers pass through to the Radix root, which moves the thumbs. What is worked out here is
 * the number of thumbs, the classes by size and orientation, and where the accessible texts go.
 */
import type { WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { ownValue } from '@quendal/kit/own-value'
import { Slider as Primitive } from 'radix-ui'
import type { ComponentProps } from 'react'

/**
 * `track` is a thickness for horizontal sliders. A vertical one is `w-1.5` thick whatever its
 * size, though its thumb still follows the size.
 */
const SIZES = {
  sm: { track: 'h-1', thumb: 'size-3.5' },
  md: { track: 'h-1.5', thumb: 'size-4' },
  lg: { track: 'h-2.5', thumb: 'size-5' },
}

interface SliderProps extends ComponentProps<typeof Primitive.Root> {
  size?: WordOf<typeof SIZES>
}

/** One thumb for each value. The name and the value's text are the thumbs': they are what a screen reader meets. */
export function Slider(own: SliderProps) {
  // The three texts are taken out of `props` so that the spread doesn't put them on the root.
  // Several thumbs all get the same ones.
  const { size, className, 'aria-label': name, 'aria-labelledby': namedBy, 'aria-valuetext': valueText, ...props } = own
  const { track, thumb } = ownValue(SIZES, size) ?? SIZES.md
  // `value` counts before `defaultValue`: [20, 80] gives the keys 0 and 1, so two thumbs. Neither
  // given, or an empty array, still gives one thumb through the fallback and `Math.max`.
  const thumbs = [...Array(Math.max(1, (props.value ?? props.defaultValue)?.length ?? 1)).keys()]
  return (
    <Primitive.Root
      data-slot="slider"
      className={cn(
        'relative flex min-h-5 w-full touch-none select-none items-center data-disabled:text-disabled-foreground',
        props.orientation === 'vertical' && 'h-full w-5 flex-col',
        className,
      )}
      {...props}
    >
      <Primitive.Track
        data-slot="slider-track"
        className={cn(
          'relative grow overflow-hidden rounded-full bg-primary/20 data-disabled:bg-muted',
          props.orientation === 'vertical' ? 'w-1.5' : track,
        )}
      >
        <Primitive.Range
          data-slot="slider-range"
          className="absolute bg-primary data-[orientation=horizontal]:h-full data-[orientation=vertical]:w-full data-disabled:bg-disabled-foreground"
        />
      </Primitive.Track>
      {thumbs.map((index) => (
        <Primitive.Thumb
          key={index}
          data-slot="slider-thumb"
          {...(name && { 'aria-label': name })}
          aria-labelledby={namedBy}
          aria-valuetext={valueText}
          className={cn(
            'focus-ring relative block cursor-grab rounded-full border border-primary/50 bg-background shadow-sm active:cursor-grabbing data-disabled:cursor-default data-disabled:border-border data-disabled:bg-muted',
            'pointer-coarse:after:absolute pointer-coarse:after:top-1/2 pointer-coarse:after:left-1/2 pointer-coarse:after:size-11 pointer-coarse:after:-translate-1/2',
            thumb,
          )}
        />
      ))}
    </Primitive.Root>
  )
}
