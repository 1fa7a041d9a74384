import { cn } from '@quendal/design-system/cn'
import { Tile, type TileProps } from '@quendal/design-system/tile'
import { PlusGlyph } from '@quendal/icons/glyphs'
import type { ReactNode } from 'react'

interface AddTileProps extends Omit<TileProps, 'title' | 'layout' | 'variant' | 'dashed'> {
  children?: ReactNode
}

/** Adds an item, at the end of a grid of them. */
export function AddTile({ icon = <PlusGlyph aria-hidden />, children, className, ...props }: AddTileProps) {
  return (
    <Tile
      data-add-tile=""
      layout="stack"
      variant="outline"
      dashed
      centered
      icon={icon}
      title={children}
      className={cn('h-full min-h-40 w-full justify-center', className)}
      {...props}
    />
  )
}
