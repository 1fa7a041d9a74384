export interface ProcessEnd {
  /** "clean-exit" for an orderly end; else such as "crashed", "killed" or "oom". */
  readonly reason: string
  readonly exitCode: number
}
