import type { MarkdownComponents } from '../element-components'
import { CalloutIcon } from './elements/callout-icon'
import { CrossReferenceElement } from './elements/cross-reference-element'
import { DelimitedTableElement } from './elements/delimited-table-element'
import { DetailsElement } from './elements/details-element'
import { DirectiveTab, DirectiveTabs } from './elements/directive-tabs'
import { MarkupRootElement } from './elements/markup-root-element'
import { MentionElement } from './elements/mention-element'
import { TableOfContents } from './elements/table-of-contents'
import { WikiEmbed } from './elements/wiki-embed'
import { WikiLinkElement } from './elements/wiki-link-element'

/** Draws the elements of our own syntax. */
export const OWN_ELEMENTS: MarkdownComponents = {
  details: DetailsElement,
  'orvek-callout-icon': CalloutIcon,
  'orvek-tabs': DirectiveTabs,
  'orvek-tab': DirectiveTab,
  'orvek-toc': TableOfContents,
  'orvek-csv': DelimitedTableElement,
  'orvek-wikilink': WikiLinkElement,
  'orvek-embed': WikiEmbed,
  'orvek-mention': MentionElement,
  'orvek-xref': CrossReferenceElement,
  'orvek-markup-root': MarkupRootElement,
}
