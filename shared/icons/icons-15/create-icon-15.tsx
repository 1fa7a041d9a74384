import type { ComponentProps, ReactElement } from 'react'

export type Icon15Props = ComponentProps<'svg'>

export type Icon15 = (props: Icon15Props) => ReactElement

export function icon15Props(props: Icon15Props = {}): Icon15Props {
  return {
    xmlns: 'http://www.w3.org/2000/svg',
    viewBox: '0 0 15 15',
    width: 15,
    height: 15,
    fill: 'none',
    'aria-hidden': true,
    ...props,
  }
}

/** A filled icon on the 15-unit grid, in the text's colour. */
export function createIcon15(path: string): Icon15 {
  return function Icon15(props) {
    return (
      // biome-ignore lint/a11y/noSvgWithoutTitle: hidden from assistive technology unless the caller names it.
      <svg {...icon15Props(props)}>
        <path d={path} fill="currentColor" fillRule="evenodd" clipRule="evenodd" />
      </svg>
    )
  }
}
