export type { DrawContext, FileRole, SiteDataForFiles } from './draw-context'
export { drawFlatNode } from './flat-nodes'
export { HtmlPageView, type HtmlPageViewProps } from './html-page-view'
export { SiteMenuCloser } from './menu-closer'
export { readPageTree, type StoredPageTree, unknownPageParts } from './page-tree'
export { PLATFORM_MARKS, PLATFORM_TILES, PlatformMarkRaw, PlatformMarkTile } from './platform-marks'
export {
  type DrawnFileProps,
  SITE_MAIN_ID,
  SiteCrumbs,
  type SiteCrumbsProps,
  SiteFrame,
  type SiteFrameProps,
  SkipLink,
  type SkipLinkProps,
} from './site-frame'
export { type LinkComponent, SiteLink, type SiteLinkProps, type SiteLinkTarget } from './site-link'
export {
  OrgSpaceMenu,
  OrgSpaceMenuDisclosure,
  type OrgSpaceMenuDisclosureProps,
  OrgSpaceMenuItem,
  type OrgSpaceMenuItemProps,
  type OrgSpaceMenuProps,
} from './site-menus'
export type { SiteIslands, SiteParts } from './site-parts'
export { storedSourceAttributes } from './source-attributes'
export { scopedStoredCss } from './stored-css'
export { StoredFileView, type StoredFileViewProps } from './stored-file-view'
