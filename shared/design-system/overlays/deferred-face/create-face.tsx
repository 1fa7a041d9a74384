// An overlay that most people never open draws a plain trigger at first, and loads its module when approached.

import { flag } from '@quendal/design-system/attributes'
import { AtRestSlot } from '@quendal/design-system/button/at-rest-slot'
import { focusInPlace } from '@quendal/design-system/focus/focus-moves'
import type { OpenStateProps } from '@quendal/design-system/layers/use-open-state'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import {
  type ComponentProps,
  type ComponentType,
  createContext,
  type ElementType,
  type KeyboardEvent,
  type PointerEvent,
  type ReactNode,
  use,
  useCallback,
} from 'react'
import type { DeferredLoader } from './loader'
import { type DeferredFace, useFaceState } from './use-face-state'

export type { DeferredFace }

type SetOpen = (open: boolean) => void
type TriggerProps = ComponentProps<'button'> & { asChild?: boolean }
type PropsOf<Part> = Part extends ComponentType<infer Props> ? Props : never

export interface FaceSpec<Module, RootProps> {
  name: string
  loader: DeferredLoader<Module>
  root(module: Module): ComponentType<RootProps>
  trigger(module: Module): ComponentType<TriggerProps>
  haspopup: ComponentProps<'button'>['aria-haspopup']
  /** What opens the resting trigger. */
  press:
    | 'click'
    | {
        pointerDown(event: PointerEvent<HTMLButtonElement>, open: boolean, setOpen: SetOpen): void
        keyDown(event: KeyboardEvent<HTMLButtonElement>, open: boolean, setOpen: SetOpen): void
      }
}

export function createDeferredFace<Module, RootProps extends OpenStateProps & { children?: ReactNode }>(
  spec: FaceSpec<Module, RootProps>,
) {
  const Provider = createContext<DeferredFace<Module> | null>(null)
  const useFace = () => use(Provider)

  function Root(props: RootProps) {
    const face = useFaceState(spec, props)
    const inside = <Provider value={face}>{props.children}</Provider>
    if (!face.eager) return inside
    const RealRoot = spec.root(face.eager)
    return (
      <RealRoot {...props} open={face.open} onOpenChange={face.setOpen}>
        {inside}
      </RealRoot>
    )
  }

  function Trigger(props: TriggerProps) {
    const face = useFace()
    if (!face) throw new Error(`The trigger of the ${spec.name} must stand inside its root.`)
    return face.eager ? (
      <RealTrigger {...props} Real={spec.trigger(face.eager)} handoff={face.handoff} />
    ) : (
      <RestingTrigger {...props} face={face} spec={spec} />
    )
  }

  function partOf<Key extends keyof Module>(key: Key, displayName: string, atRest: (props: object) => ReactNode) {
    function Part(props: PropsOf<Module[Key]> & object) {
      const Real = useFace()?.eager?.[key] as ElementType | undefined
      return Real ? <Real {...props} /> : atRest(props)
    }
    return Object.assign(Part, { displayName })
  }

  return {
    Root,
    Trigger,
    Provider,
    useFace,
    preload: () => spec.loader.load(),
    /** The module's part of that key; nothing before it is loaded. */
    Part: <Key extends keyof Module>(key: Key, displayName: string) => partOf(key, displayName, () => null),
    /** The same, but a plain element before. */
    RestingPart: <Key extends keyof Module>(key: Key, displayName: string, tag: ElementType = 'div') =>
      partOf(key, displayName, ({ asChild, ...props }: { asChild?: boolean }) => {
        const Plain = asChild ? AtRestSlot : tag
        return <Plain {...props} />
      }),
  }
}

function RealTrigger({
  Real,
  handoff,
  ref,
  ...props
}: TriggerProps & Pick<DeferredFace<unknown>, 'handoff'> & { Real: ComponentType<TriggerProps> }) {
  const takeFocus = useCallback(
    (element: HTMLButtonElement | null) => {
      if (!element || !handoff.current) return
      handoff.current = false
      // After this commit: until then React hands a new element's focus event to nobody.
      queueMicrotask(() => element.isConnected && document.activeElement === document.body && focusInPlace(element))
    },
    [handoff],
  )
  return <Real {...props} ref={useMergedRefs(takeFocus, ref)} />
}

interface RestingProps extends TriggerProps {
  face: DeferredFace<unknown>
  spec: Pick<FaceSpec<unknown, never>, 'haspopup' | 'press'>
}

function RestingTrigger({ face, spec: { haspopup, press }, asChild, disabled, ref, ...props }: RestingProps) {
  const { open, warm } = face
  const setOpen: SetOpen = (next) => {
    face.handoff.current = true
    face.setOpen(next)
  }
  const acts = (event: { defaultPrevented: boolean }) => !disabled && !event.defaultPrevented
  const resting: ComponentProps<'button'> & { 'data-state': string; 'data-disabled'?: string } = {
    // A child keeps its own type: an undefined one would make it the submit button of the form around it.
    ...(!asChild && { type: 'button' as const }),
    'aria-haspopup': haspopup,
    'aria-expanded': open,
    'aria-controls': face.contentId,
    'aria-busy': open || undefined,
    'data-state': open ? 'open' : 'closed',
    'data-disabled': flag(disabled),
    disabled,
    ...props,
    ref: useMergedRefs(face.restingTrigger, ref),
    onPointerEnter(event) {
      props.onPointerEnter?.(event)
      warm()
    },
    onFocus(event) {
      props.onFocus?.(event)
      warm()
    },
    onClick(event) {
      props.onClick?.(event)
      if (press === 'click' && acts(event)) setOpen(!open)
    },
    onPointerDown(event) {
      if (event.button === 0) face.waitForRelease(event)
      props.onPointerDown?.(event)
      if (press !== 'click' && acts(event)) press.pointerDown(event, open, setOpen)
    },
    onKeyDown(event) {
      props.onKeyDown?.(event)
      if (press !== 'click' && acts(event)) press.keyDown(event, open, setOpen)
    },
  }
  const Element: ElementType = asChild ? AtRestSlot : 'button'
  return <Element {...resting} />
}
