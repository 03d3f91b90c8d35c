/*
 * Draws the form for a device repair order: three tabs, and the dialogs that pick a customer, a
 * user or an item or take a signature. All state lives in one `DeviceOrder`, made when the screen
 * opens; the parts read from it and report back through its methods. Because tabs and dialogs
 * share that object, switching tabs loses nothing that it holds, although only the selected tab is
 * mounted.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { shownPhoto } from '../core/Photo';
import type { SceneInputs } from '../core/scenes';
import { CustomerPicker } from '../customers/CustomerPicker';
import { ItemPicker } from '../sale/services/ItemPicker';
import { productsAndServices } from '../sale/services/offers';
import { DialogCard } from '../ui/DialogCard';
import { DrawingPad } from '../ui/DrawingPad';
import { EmptyState } from '../ui/EmptyState';
import { FormScreen } from '../ui/FormScreen';
import { PhotoGrid } from '../ui/PhotoGrid';
import { useReturned } from '../ui/returned';
import { useShape } from '../ui/shape';
import { BottomTabStrip, type Tab } from '../ui/TabStrip';
import { UserPicker } from '../ui/UserPicker';
import { DeviceOrder, TABS } from './DeviceOrder';
import { GeneralTab } from './GeneralTab';
import { RepairsFooter, RepairsTab } from './RepairsTab';

/**
 * The order matters: `tab_index` picks the entry here and is also compared with `TABS` to decide
 * which content is drawn.
 */
const tabs: Tab[] = [
  { title: 'Información General', icon: 'information' },
  { title: 'Reparaciones', icon: 'tools' },
  { title: 'Fotos', icon: 'image-multiple' },
];

export default observer(function AddDeviceOrderScreen(inputs: SceneInputs['addDeviceOrder']) {
  // The function form runs only on the first render, so the order survives later ones and new
  // inputs do not replace it.
  const [order] = useState(() => new DeviceOrder(inputs));
  const { form, items, tab_index } = order;
  // Taken off its object and called by React without it, so `start` must be bound. React treats
  // what it returns as the clean-up, which runs when the screen closes.
  const { start } = order.device;
  useEffect(start, [start]);
  // `void` drops the promise, since an effect may return only a clean-up function or nothing.
  useEffect(() => void order.resume(), [order]);
  useReturned<'addDeviceOrder'>(order.returned);
  // `order.open` holds one name at a time, so the customer, user and signature dialogs exclude one
  // another; the item picker has its own flag in `items`. Required fields are pointed out only on
  // the general tab, and the tab strip appears only when `from` is 0.
  return (
    <>
      <FormScreen
        title={order.title}
        form={form}
        required={tab_index === TABS.GENERAL}
        onBack={() => void order.leave()}
        onSave={() => void order.addDeviceRepairOrder()}
        tab={tab_index}
        footer={
          <>
            {tab_index === TABS.REPAIRS && <RepairsFooter order={order} />}
            {inputs.from === 0 && <BottomTabStrip index={tab_index} data={tabs} onSelect={order.selectTab} />}
          </>
        }
      >
        {tab_index === TABS.GENERAL && <GeneralTab order={order} />}
        {tab_index === TABS.REPAIRS && <RepairsTab order={order} />}
        {tab_index === TABS.PHOTOS && <PhotosTab order={order} />}
      </FormScreen>
      <CustomerPicker
        visible={order.open === 'customer'}
        update={false}
        add
        company={order.company}
        customer={form.values.customer}
        selectCustomer={order.selectCustomer}
        deleteCustomer={() => order.selectCustomer(null)}
        close={() => order.show(null)}
      />
      <UserPicker
        visible={order.open === 'user'}
        company={order.company}
        selectUser={order.selectUser}
        close={() => order.show(null)}
      />
      <ItemPicker
        visible={items.show_products}
        company={order.company}
        offer={productsAndServices}
        onSelect={items.selectProduct}
        close={() => items.showProducts(false)}
      />
      <DialogCard
        visible={order.open === 'sign'}
        title="Firma del cliente"
        onClose={order.cancelSignature}
        action={{ label: 'Guardar', icon: 'content-save', onPress: () => void order.sign() }}
      >
        <DrawingPad drawing={order.signature} hint="Firma del cliente" />
      </DialogCard>
    </>
  );
});

/**
 * Takes `photos` out of the order, and as an observer of its own it draws again when a photo
 * changes without the whole screen having to.
 */
const PhotosTab = observer(function PhotosTab({ order: { photos } }: { order: DeviceOrder }) {
  const { tablet } = useShape();
  // A photo with a `photo_url` is shown from that JSON text, any other from its `image`. Those
  // whose `is_active` is not 1 stay in the grid, marked as removed, so a position in the grid
  // remains the position in `photos.photos`.
  return (
    <>
      {photos.photos.length === 0 && <EmptyState icon="image-multiple-outline" text="No hay fotos agregadas" />}
      <PhotoGrid
        photos={photos.photos.map(({ image, photo_url, is_active }) => ({
          ...(photo_url ? shownPhoto(JSON.parse(photo_url)) : image),
          state: is_active === 1 ? undefined : 'removed',
        }))}
        least={tablet ? 200 : 150}
        onRemove={photos.activeImage}
        onAdd={() => void photos.selectPhoto()}
      />
    </>
  );
});
