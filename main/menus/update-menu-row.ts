import type { Services } from '../services'

export interface UpdateMenuRowHost extends Pick<Services, 'layer' | 'brand'> {
  readonly env: NodeJS.ProcessEnv
  readonly rebuildMenu: () => void
}

export class UpdateMenuRow {
  constructor(host: UpdateMenuRowHost) {}
  async start() {}
  row() {
    return { label: 'Check for Updates…', enabled: false }
  }
  press() {}
}
