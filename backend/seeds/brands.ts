/** Makes of devices with their models, as a repair shop writes them down. */
const DEVICES = `Samsung: Galaxy A15, Galaxy A35, Galaxy S23, Galaxy Tab A9
Apple: iPhone 11, iPhone 13, iPhone 15, iPad 10
Xiaomi: Redmi 12, Redmi Note 13, Poco X6
Motorola: Moto G54, Moto G84, Edge 40
Honor: X8, Magic 6
Huawei: P30, Nova 9
HP: Pavilion 15, Victus 16
Lenovo: IdeaPad 3, ThinkPad E14`;

export const BRANDS: [name: string, models: string[]][] = DEVICES.split('\n').map((line) => {
  const [name, models] = line.split(': ');
  return [name, models.split(', ')];
});
