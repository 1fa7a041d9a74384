/*
 * Makes ready tap buttons, each with a fixed drawing and a default name. They are built once, when
 * the module loads, so their identity holds between renders and React does not mount them anew.
 * `TapWrap` still chooses the look from the variant and the surroundings.
 */
import type { ReactNode } from 'react'
import { BUSY_RING, CHECK, CROSS } from './drawings'
import { TapWrap, type TapWrapProps } from './tap-wrap'

/**
 * The drawing is passed as JSX children and so wins over `children` among the props, while an
 * `icon` still replaces it in `TapGlyph`.
 */
function namedButton(name: string, drawing: ReactNode) {
  return function NamedButton({ ariaLabel = name, ...props }: TapWrapProps) {
    return (
      <TapWrap {...props} ariaLabel={ariaLabel}>
        {drawing}
      </TapWrap>
    )
  }
}

/**
 * The mark tells a bundler that the call has no side effects, so a button that nothing imports can
 * be dropped.
 */
export const TapTargetCloseButton = /* @__PURE__ */ namedButton('Close', CROSS)
export const TapTargetToolButton = /* @__PURE__ */ namedButton(
  'Tool',
  <path d="M17.5 3.3a6 6 0 0 0-8 7.4l-6 6a2.7 2.7 0 0 0 3.8 3.8l6-6a6 6 0 0 0 7.4-8L17 10.2l-2.6-.6-.6-2.6z" />,
)
export const TapTargetBackButton = /* @__PURE__ */ namedButton('Back', <path d="m16 19-7-7 7-7" />)
export const TapTargetNextButton = /* @__PURE__ */ namedButton('Next', <path d="m9 18 6-6-6-6" />)
export const TapTargetFullscreenButton = /* @__PURE__ */ namedButton(
  'Fullscreen',
  <path d="M3.75 8.25v-4.5h4.5m-4.5 0L9 9M20.25 8.25v-4.5h-4.5m4.5 0L15 9M3.75 15.75v4.5h4.5m-4.5 0L9 15M20.25 15.75v4.5h-4.5m4.5 0L15 15" />,
)
/**
 * The ring turns by its own class. Without `loading` the button is not marked busy and still takes
 * the press.
 */
export const TapTargetLoadingButton = /* @__PURE__ */ namedButton('Loading', BUSY_RING)
export const TapTargetMoreButton = /* @__PURE__ */ namedButton(
  'More options',
  <>
    <circle cx={5} cy={12} r={1} />
    <circle cx={12} cy={12} r={1} />
    <circle cx={19} cy={12} r={1} />
  </>,
)
export const TapTargetSendButton = /* @__PURE__ */ namedButton(
  'Send',
  <path d="M21 3 2.5 10l8 3.5 3.5 8zM10.5 13.5 21 3" />,
)
export const TapTargetDoneButton = /* @__PURE__ */ namedButton('Done', CHECK)
