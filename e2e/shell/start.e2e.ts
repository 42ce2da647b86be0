import { expect, test } from '../support/test';

test('starts at any address of the app', async ({ page, request }) => {
  await page.goto('/some/page');
  await expect(page.locator('ion-router-outlet')).toBeAttached();
  await expect(page.getByText('Please wait...')).toHaveCount(0);

  const build = await (await request.get('/assets/build-info.json')).json();
  expect(build).toMatchObject({ hash: expect.stringMatching(/^[0-9a-f]{9}$/) });
});
