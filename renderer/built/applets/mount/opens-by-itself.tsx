import { OpenInBrowser } from '../../open-in-browser'

/**
 * Stands inside an applet for every other one that isn't of the same organization, or that isn't there for the person. It is
 * the same for all of them, and as high as the place was before: whoever has made the applet around it could else tell by its
 * height for whom else its viewer works.
 */
export const OpensByItself = ({ appletId }: { appletId: string }) => (
  <div className="@container w-full max-w-sm">
    <div className="flex h-14 items-center justify-center gap-3 overflow-hidden rounded-control border border-border bg-background px-3">
      <span className="@3xs:block hidden grow truncate text-muted-foreground text-sm">Another app</span>
      <OpenInBrowser place={`/apps/${encodeURIComponent(appletId)}`} />
    </div>
  </div>
)
