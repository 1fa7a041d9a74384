import { OpenInBrowser } from '../../open-in-browser'

/**
 * Stands inside an applet for every other one that isn't of the same organization, or that isn't there for the person. It is
 * the same for all of them from the first moment on: whoever has made the applet around it could else tell by its height,
 * or by when it takes the keyboard, for whom else its viewer works.
 */
export const OpensByItself = ({ appletId }: { appletId: string }) => (
  // One of the same organization takes its place before it is seen, or takes a press that was meant for that one.
  <div className="@container w-full max-w-sm transition-[opacity,visibility] delay-300 starting:invisible starting:opacity-0">
    <div className="flex h-14 items-center justify-center gap-3 overflow-hidden rounded-control border border-border bg-background px-3">
      <span className="@3xs:block hidden grow truncate text-muted-foreground text-sm">Another app</span>
      <OpenInBrowser place={`/apps/${encodeURIComponent(appletId)}`} />
    </div>
  </div>
)
