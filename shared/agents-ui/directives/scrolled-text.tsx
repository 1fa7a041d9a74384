interface ScrolledTextProps {
  id?: string
  text: string
  /** Such as "max-h-64"; what is higher scrolls. */
  height: string
  /** Each line is a value. What wraps of one stands further in, so that it can't pass for the next value. */
  ofValues?: boolean
}

/** A text as it was written, to be read and selected. */
export const ScrolledText = ({ id, text, height, ofValues }: ScrolledTextProps) => (
  <pre
    id={id}
    // biome-ignore lint/a11y/noNoninteractiveTabindex: what scrolls must be in reach of the keyboard.
    tabIndex={0}
    className={`wrap-anywhere focus-ring ${height} min-w-0 select-text overflow-auto whitespace-pre-wrap rounded-md bg-muted px-3 py-2 text-code text-foreground ${ofValues ? '[text-indent:4ch_hanging_each-line]' : ''}`}
  >
    {text}
  </pre>
)
