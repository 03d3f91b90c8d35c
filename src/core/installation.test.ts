/*
 * Checks that an outside service is asked at its own setting, closed with one slash, and that an
 * empty setting falls back on the stored address without its version folder.
 */
import { afterEach, expect, it } from 'vitest';
import { AppConfig } from './config';
import { serviceAddress, storeAddress } from './installation';

afterEach(() => {
  AppConfig.TAXPAYER_SERVICE = '';
});

it.each([
  ['https://taxes.example', 'https://taxes.example/'],
  ['https://taxes.example/api/', 'https://taxes.example/api/'],
  ['', 'https://shop.example/'],
])('asks an outside service at "%s" for paths under %s', (setting, address) => {
  storeAddress('https://shop.example/api/v3');
  AppConfig.TAXPAYER_SERVICE = setting;
  expect(serviceAddress('TAXPAYER_SERVICE')).toBe(address);
});
