/*
 * Shows the picker that the page has open as a searchable list in a dialog. The page owns the
 * state: without a picker the dialog is hidden and has no content, and taps go back to the page's
 * methods.
 */
import { observer } from 'mobx-react-lite';
import { whole } from '../../api/answers';
import { DialogCard } from '../../ui/DialogCard';
import { ListRow } from '../../ui/ListRow';
import { ListView } from '../../ui/ListView';
import { Portal } from '../../ui/Portal';
import { SearchField } from '../../ui/SearchField';
import type { VehicleDetails } from './VehicleDetails';

/** Brands, or the models of one, over the whole screen. */
export const CataloguePicker = observer(function CataloguePicker({ page }: { page: VehicleDetails }) {
  const { picker } = page;
  // A tap on the choice that already stands closes the picker without calling select. Both ids go
  // through whole, so they are compared as numbers.
  return (
    <Portal>
      <DialogCard visible={!!picker} title={picker?.title ?? ''} scrolls={false} onClose={page.closePicker}>
        {picker && (
          <>
            <SearchField list={picker.list} />
            <ListView
              list={picker.list}
              columns={1}
              keyOf={({ id }) => id}
              icon="car-search"
              empty={picker.empty}
              renderRow={(choice) => (
                <ListRow
                  name={choice.name}
                  onPress={() => (whole(choice.id) === whole(picker.chosen) ? page.closePicker() : page.select(choice))}
                />
              )}
            />
          </>
        )}
      </DialogCard>
    </Portal>
  );
});
