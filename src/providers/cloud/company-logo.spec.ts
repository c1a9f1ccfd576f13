import { expect, it, vi } from 'vitest';
import { replaceCompanyLogo } from './company-logo';

it.each([
  { before: 8, picture: { base64: 'new' }, upload: 9, calls: ['delete 8', 'upload new'], after: 9 },
  { before: undefined, picture: { base64: 'new' }, upload: 9, calls: ['upload new'], after: 9 },
  { before: 8, picture: { base64: 'new' }, upload: null, calls: ['delete 8', 'upload new'], after: 8 },
  { before: 8, picture: false as const, upload: 9, calls: [], after: 8 },
  { before: 8, picture: undefined, upload: 9, calls: [], after: 8 },
])('sends $calls for the logo $picture in place of $before', async ({ before, picture, upload, calls, after }) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const sent: string[] = [];
  const vars = { photo_company_logo_id: before };
  const cloud = {
    deleteImage: async (id: number) => {
      sent.push(`delete ${id}`);
      throw new Error('Gone already');
    },
    createTmpForCompanyLogo: async (data: string) => {
      sent.push(`upload ${data}`);
      return upload ?? Promise.reject(new Error('No network'));
    },
  };
  await replaceCompanyLogo(cloud, vars, picture);
  expect(sent).toEqual(calls);
  expect(vars.photo_company_logo_id).toBe(after);
});
