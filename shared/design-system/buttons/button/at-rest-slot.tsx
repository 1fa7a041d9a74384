import { useMergedRefs } from '@quendal/kit/merge-refs'
import { clsx } from 'clsx'
import { cloneElement, type HTMLAttributes, isValidElement, type Ref } from 'react'

type SlotProps = HTMLAttributes<HTMLElement> & { ref?: Ref<HTMLElement> }

function mergedProps(slot: SlotProps, child: SlotProps): SlotProps {
  const merged: Record<string, unknown> = { ...slot }
  for (const [name, own] of Object.entries(child)) {
    const lent = merged[name]
    if (/^on[A-Z]/.test(name) && typeof own === 'function' && typeof lent === 'function') {
      merged[name] = (...args: unknown[]) => {
        own(...args)
        lent(...args)
      }
    } else if (own != null) merged[name] = own
  }
  if (slot.style && child.style) merged.style = { ...slot.style, ...child.style }
  if (slot.className && child.className) merged.className = clsx(slot.className, child.className)
  return merged
}

/** Draws its one child with the slot's props merged in. Where both have a handler, the child's runs first. */
export function AtRestSlot({ children, ref, ...props }: SlotProps) {
  const child = isValidElement<SlotProps>(children) ? children : undefined
  const bothRefs = useMergedRefs(ref, child?.props.ref)
  return child ? cloneElement(child, { ...mergedProps(props, child.props), ref: bothRefs }) : null
}
