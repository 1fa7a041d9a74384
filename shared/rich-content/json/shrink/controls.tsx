import { cn } from '@quendal/design-system/cn'
import { NumberStepper, type NumberStepperProps } from '@quendal/design-system/number-input'
import { SubbarButton, type SubbarButtonProps } from '../viewer/bars'

/** Every number field of the tool. */
export const SettingStepper = ({ className, ...props }: NumberStepperProps) => (
  <NumberStepper {...props} className={cn('h-4.5 text-footnote', className)} />
)

const VARIANTS = { neutral: 'outline', primary: 'primary', danger: 'danger' } as const

interface ToolButtonProps extends Omit<SubbarButtonProps, 'tone'> {
  tone?: keyof typeof VARIANTS
}

/** Every bordered button of the tool. */
export const ToolButton = ({ tone = 'neutral', ...props }: ToolButtonProps) => (
  <SubbarButton variant={VARIANTS[tone]} {...props} />
)
