import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { ChevronLeftIcon15 } from '@quendal/icons/icons-15'
import type { ComponentProps, ReactNode } from 'react'

interface BottomSheetHeaderProps {
  title: ReactNode
  showBack?: boolean
  onBack?(): void
  trailing?: ReactNode
}

export function BottomSheetHeader({ title, showBack = false, onBack, trailing }: BottomSheetHeaderProps) {
  return (
    <div className="flex min-h-11 shrink-0 items-center px-2">
      {/* Without Back it only centres the title, and gives way to a long one. */}
      <div className={cn('flex w-11 justify-center', showBack ? 'shrink-0' : 'min-w-0 shrink-[99999]')}>
        <Button
          variant="quiet"
          placement="sheet-back"
          aria-label="Back"
          icon={<ChevronLeftIcon15 />}
          reserve={!showBack}
          onClick={onBack}
        />
      </div>
      <div className="min-w-0 flex-auto truncate text-center text-title-3">{title}</div>
      <div className="flex min-w-11 shrink-0 justify-end">{trailing}</div>
    </div>
  )
}

export function BottomSheetBody({ className, ...props }: ComponentProps<'div'>) {
  const classes = cn('min-h-0 flex-1 overflow-y-auto overscroll-contain pb-[env(safe-area-inset-bottom)]', className)
  return <div className={classes} {...props} />
}

export function BottomSheetFooter({ className, ...props }: ComponentProps<'div'>) {
  const classes = cn(
    'shrink-0 border-(--orvek-sheet-divider) border-t px-4 pt-3 pb-[max(0.75rem,env(safe-area-inset-bottom))]',
    className,
  )
  return <div data-slot="bottom-sheet-footer" className={classes} {...props} />
}

export function BottomSheetRow({
  tall,
  divider,
  className,
  ...props
}: ComponentProps<'button'> & { tall?: boolean; divider?: boolean }) {
  const classes = cn(
    'wrap-anywhere flex w-full items-center gap-3 px-5 py-2 text-start text-[0.9375rem] outline-none hover:bg-fill-secondary focus-visible:bg-fill-tertiary active:bg-fill-tertiary disabled:bg-transparent disabled:text-disabled-foreground',
    tall ? 'min-h-13' : 'min-h-11',
    divider && 'border-(--orvek-sheet-divider) border-b',
    className,
  )
  return <button type="button" className={classes} {...props} />
}

export function BottomSheetHeaderAction({ className, ...props }: ComponentProps<'button'>) {
  const classes = cn(
    'focus-ring min-h-11 rounded-lg px-2 font-medium text-[0.9375rem] text-primary-ink active:opacity-70 disabled:text-disabled-foreground',
    className,
  )
  return <button type="button" className={classes} {...props} />
}
