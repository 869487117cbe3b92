import { platform, type ByteSource } from '@/api/platformAPI'

/** Writes a file that the user keeps: every save and every export goes through here. */
export function writeFilePromise(path: string, data: string | ByteSource): Promise<void> {
  return platform.fileSystem.writeFile(path, data)
}
