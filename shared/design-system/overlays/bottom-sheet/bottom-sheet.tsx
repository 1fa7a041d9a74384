import type { Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import {
  Drawer,
  DrawerContentPrimitive,
  DrawerDescription,
  DrawerOverlay,
  DrawerPortal,
  DrawerTitle,
} from '@quendal/design-system/drawer'
import { WINDOW_SURFACE_CLASS } from '@quendal/design-system/layers/surfaces'
import { type ReactNode, useState } from 'react'

export interface BottomSheetProps {
  open: boolean
  onOpenChange(open: boolean): void
  /** Its name for screen readers. */
  title?: string
  size?: Word<'adaptive' | 'full'>
  surface?: Word<'glass' | 'solid'>
  contentClassName?: string
  fit?: boolean
  onEscapeKeyDown?(event: KeyboardEvent): void
  children?: ReactNode
}

export function BottomSheet(props: BottomSheetProps) {
  const { open, onOpenChange, title = 'Bottom Sheet', size, surface, contentClassName, fit, onEscapeKeyDown } = props
  const [wasOpened, setWasOpened] = useState(open)
  if (open && !wasOpened) setWasOpened(true)
  if (!wasOpened) return null
  return (
    <Drawer open={open} onOpenChange={onOpenChange} fit={fit}>
      <DrawerPortal>
        <DrawerOverlay />
        <DrawerContentPrimitive
          onEscapeKeyDown={onEscapeKeyDown}
          className={cn(
            'fixed inset-x-0 bottom-0 z-[10000] mt-24 flex flex-col overflow-clip rounded-t-2xl border border-b-0',
            size === 'full' ? 'h-[92dvh]' : 'max-h-[90dvh]',
            surface === 'solid'
              ? [WINDOW_SURFACE_CLASS, 'shadow-(--orvek-shadow-window)']
              : 'orvek-glass border-(--orvek-glass-border-color) outline-none',
            contentClassName,
          )}
        >
          <DrawerTitle className="sr-only">{title}</DrawerTitle>
          <DrawerDescription className="sr-only">Bottom sheet panel.</DrawerDescription>
          <div
            aria-hidden
            className="mx-auto mt-2.5 mb-1 h-1.5 w-10 shrink-0 cursor-grab rounded-full bg-foreground/20"
          />
          {props.children}
        </DrawerContentPrimitive>
      </DrawerPortal>
    </Drawer>
  )
}
