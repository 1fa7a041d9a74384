/*
 * Wraps the root, image and fallback of the Radix avatar with the system's classes and a data-slot
 * each. A caller nests picture and letters in the frame, and Radix decides which of them shows by
 * following the image's loading. The frame sets the edge length and the text size, and the other
 * two fill it. Remaining props are spread last, so a caller can replace even the data-slot.
 */
import type { WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { ownValue } from '@quendal/kit/own-value'
import { Avatar as Primitive } from 'radix-ui'
import type { ComponentProps } from 'react'

const SIZES = {
  xs: 'size-4 text-[0.5625rem]',
  sm: 'size-8 text-[0.6875rem]',
  md: 'size-9 text-xs',
  lg: 'size-10 text-sm',
  row: 'size-9.5 text-[0.8125rem]',
  'row-sm': 'size-6.5 text-[0.6875rem]',
}

interface AvatarProps extends ComponentProps<typeof Primitive.Root> {
  size?: WordOf<typeof SIZES>
}

/** A round picture, with letters in its place until it has loaded. */
export function Avatar({ size, className, ...props }: AvatarProps) {
  // When ownValue finds nothing for the size, the frame is `lg`, not `md`.
  return (
    <Primitive.Root
      data-slot="avatar"
      className={cn(
        'relative flex shrink-0 overflow-hidden rounded-full',
        ownValue(SIZES, size) ?? SIZES.lg,
        className,
      )}
      {...props}
    />
  )
}
Avatar.displayName = Primitive.Root.displayName

export function AvatarImage({ className, ...props }: ComponentProps<typeof Primitive.Image>) {
  return (
    <Primitive.Image
      data-slot="avatar-image"
      className={cn('aspect-square size-full object-cover', className)}
      {...props}
    />
  )
}

export function AvatarFallback({ className, ...props }: ComponentProps<typeof Primitive.Fallback>) {
  return (
    <Primitive.Fallback
      data-slot="avatar-fallback"
      className={cn(
        'flex size-full items-center justify-center rounded-full bg-muted font-medium text-muted-foreground',
        className,
      )}
      {...props}
    />
  )
}
