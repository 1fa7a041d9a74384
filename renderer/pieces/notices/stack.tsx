import { cn } from '@quendal/design-system/cn'
import { NOTICE_STACK_LIMITS } from '@quendal/design-system/notices/lists'
import {
  Children,
  type ComponentProps,
  Fragment,
  isValidElement,
  type ReactNode,
  use,
  useImperativeHandle,
  useLayoutEffect,
  useState,
} from 'react'
import { KitButton } from '../button'
import { KitText } from '../text'
import { watchSize } from '../watch-size'
import { NoticeStackContext, useNoticeStack } from './context'
import { createNoticeStackStore } from './store'

/** A banner that is dismissed or folded draws nothing, so this hides a stack of banners and of plain lines alike. */
const HIDDEN_WITHOUT_CONTENT = '[&:not(:has(>:not([hidden])))]:hidden'

const PLACEMENTS = {
  float: 'absolute right-4 bottom-4 z-10 max-w-[calc(100%-2rem)] *:data-[slot=banner]:shadow-popover',
  flow: '*:data-[slot=banner]:shadow-control',
} as const

export interface KitNoticesProps extends ComponentProps<'div'> {
  placement?: keyof typeof PLACEMENTS
  /** Hears the stack's height in pixels: 0 while no banner in it is live. */
  onHeight?(height: number): void
}

function holdsElement(children: ReactNode): boolean {
  return Children.toArray(children).some(
    (child) =>
      isValidElement<{ children?: ReactNode }>(child) &&
      (child.type !== Fragment || holdsElement(child.props.children)),
  )
}

/** A stack of banners. Inside another stack its banners join that one. */
export function KitNotices(props: KitNoticesProps) {
  return use(NoticeStackContext) ? props.children : <Stack {...props} />
}

function Stack({ placement = 'float', onHeight, className, style, children, ref, ...props }: KitNoticesProps) {
  const [store] = useState(createNoticeStackStore)
  const [column, setColumn] = useState<HTMLDivElement | null>(null)
  const { folded, total } = useNoticeStack(store)
  const liveColumn = total > 0 ? column : null
  useImperativeHandle<HTMLDivElement | null, HTMLDivElement | null>(ref, () => column, [column])

  useLayoutEffect(() => {
    if (!onHeight) return
    if (liveColumn) return watchSize(liveColumn, () => onHeight(liveColumn.offsetHeight))
    onHeight(0)
  }, [liveColumn, onHeight])
  useLayoutEffect(() => () => onHeight?.(0), [onHeight])

  if (!holdsElement(children)) return null
  return (
    <div
      ref={setColumn}
      data-slot="notices"
      {...{ [`data-${placement}`]: '' }}
      aria-live="polite"
      className={cn(
        'flex flex-col items-stretch gap-2 *:data-[slot=banner]:bg-control',
        HIDDEN_WITHOUT_CONTENT,
        PLACEMENTS[placement],
        className,
      )}
      style={placement === 'float' ? { width: `${NOTICE_STACK_LIMITS.widthRem}rem`, ...style } : style}
      {...props}
    >
      {folded > 0 && (
        <KitButton
          data-slot="notices-more"
          variant="plain"
          size="sm"
          className="self-end rounded-full"
          onClick={store.expand}
        >
          <KitText variant="caption" tone="secondary">
            {folded} more
          </KitText>
        </KitButton>
      )}
      <NoticeStackContext value={store}>{children}</NoticeStackContext>
    </div>
  )
}
