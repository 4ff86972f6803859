import { vi } from 'vitest'

/** The phone's camera and library for every test: one photo each. A test may let them answer otherwise. */
export const takePhoto = vi.fn(async (): Promise<Blob | undefined> => new File(['shot'], 'shot.jpg'))
export const pickPhotos = vi.fn(async () => [new File(['photo'], 'photo.jpg')])
export const onPhotoOfLastRun = vi.fn()
