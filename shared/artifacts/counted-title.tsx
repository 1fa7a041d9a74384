import { InlineTitle } from '@quendal/rich-content/blocks/header/inline-title'

/** The name of a set, and in small letters how much is in it. Both wrap as one line. */
export const CountedTitle = ({ title, count }: { readonly title: string; readonly count: string }) => (
  <span>
    <InlineTitle text={title} />{' '}
    <small className="whitespace-nowrap text-footnote text-label-secondary">({count})</small>
  </span>
)
