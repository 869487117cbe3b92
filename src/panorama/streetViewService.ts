import type { Place } from './messages'

/** In degrees, the pitch above the horizon. */
interface Look {
  heading: number
  pitch: number
}

/** What is used of the service's own script. */
export interface Panorama {
  setPosition(place: Place): void
  setPov(look: Look): void
  getPosition(): { lat(): number; lng(): number } | null
  getPov(): Look
  addListener(event: 'pov_changed' | 'position_changed', listener: () => void): void
}

export interface StreetViewLibrary {
  StreetViewPanorama: new (element: HTMLElement, options: object) => Panorama
  StreetViewService: new () => {
    /** Rejects where there is nothing. */
    getPanorama(
      request: { location: Place },
      answer: (data: { copyright?: string } | null, status: string) => void,
    ): Promise<unknown> | undefined
  }
}

const PATIENCE_MS = 20_000

declare global {
  interface Window {
    google?: { maps: { importLibrary(name: string): Promise<unknown> } }
    /** Called by the service's script when it has loaded. */
    streetViewLoaded?: () => void
    /** Called by the service's script when the key is refused. */
    gm_authFailure?: () => void
  }
}

/** Loads the service's script; rejects when it does not come. */
export function loadStreetView(server: string, key: string): Promise<StreetViewLibrary> {
  return new Promise((resolve, reject) => {
    window.streetViewLoaded = () =>
      window
        .google!.maps.importLibrary('streetView')
        .then((library) => resolve(library as StreetViewLibrary), reject)
    const query = new URLSearchParams({
      key,
      v: 'weekly',
      libraries: 'streetView',
      loading: 'async',
      callback: 'streetViewLoaded',
    })
    const script = document.createElement('script')
    script.src = `${server}/maps/api/js?${query}`
    script.onerror = reject
    document.head.append(script)
    setTimeout(reject, PATIENCE_MS)
  })
}
