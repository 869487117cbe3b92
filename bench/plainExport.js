/*
 * Times the command line from start to exit: it opens a recorded GPX track, writes it as KML and
 * as plain GPX, and quits. Input, output and profile share one temporary folder, which is removed
 * at the end.
 */
import { execFileSync } from 'node:child_process'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { root } from '../scripts/setup.js'

/** A track of 50,000 points that bends, as a recorder writes it. */
function recordedTrack() {
  const points = Array.from({ length: 50_000 }, (_, index) => {
    // Latitude climbs steadily while longitude swings 0.01 degrees to either side of 6, one full
    // swing in about 251 points (2π * 40).
    const [lat, lon] = [45 + index * 1e-5, 6 + 0.01 * Math.sin(index / 40)]
    return `<trkpt lat="${lat.toFixed(6)}" lon="${lon.toFixed(6)}"><ele>${900 + (index % 300)}</ele></trkpt>`
  })
  return `<gpx version="1.1"><trk><trkseg>${points.join('\n')}</trkseg></trk></gpx>`
}

/** @type {import('./shared/figure').TimeFigure} */
export default {
  name: 'a track of 50,000 points to KML and plain GPX, by command line',
  limitMs: 2000,
  prepare() {
    const folder = mkdtempSync(join(tmpdir(), 'velmora-export-'))
    writeFileSync(join(folder, 'track.gpx'), recordedTrack())
    const args = ['--open=track.gpx', '--kml=a.kml', '--plain-gpx=a.gpx', '--quit']
    // A profile of its own, inside the temporary folder, keeps the run away from the user's.
    const env = { ...process.env, VL_DIAG_USERDATA: join(folder, 'profile') }
    return {
      // Blocks until the process has ended, so its start and exit count too, and throws if it
      // exits with an error.
      run: () =>
        execFileSync(process.execPath, [join(root, 'scripts/start.js'), ...args], { cwd: folder, env }),
      end: () => rmSync(folder, { recursive: true }),
    }
  },
}
