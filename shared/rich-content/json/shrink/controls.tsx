import { cn } from '@quendal/design-system/cn'
import { NumberStepper, type NumberStepperProps } from '@quendal/design-system/number-input'
import type { ReactNode } from 'react'
import { JsonSubbar, SubbarButton, type SubbarButtonProps } from '../viewer/bars'

/** A bar of fields and bordered buttons, which need air between them, above all where they wrap. */
export const ControlBar = ({ children }: { children: ReactNode }) => (
  <JsonSubbar className="gap-x-1 gap-y-1 py-1">{children}</JsonSubbar>
)

/** Every number field of the tool. */
export const SettingStepper = ({ className, ...props }: NumberStepperProps) => (
  <NumberStepper {...props} className={cn('h-4.5 text-footnote', className)} />
)

/** A number field and its words, which stay together where the bar wraps and has the room. */
export const WithWords = ({ children }: { children: ReactNode }) => (
  <span className="flex max-w-full flex-wrap items-center gap-1">{children}</span>
)

const LOOKS = {
  neutral: { variant: 'outline' },
  primary: { variant: 'primary' },
  danger: { variant: 'outline', tone: 'destructive', className: 'border border-destructive/40' },
} as const

interface ToolButtonProps extends Omit<SubbarButtonProps, 'tone'> {
  tone?: keyof typeof LOOKS
}

/** Every bordered button of the tool. */
export const ToolButton = ({ tone = 'neutral', ...props }: ToolButtonProps) => (
  <SubbarButton {...LOOKS[tone]} {...props} />
)
