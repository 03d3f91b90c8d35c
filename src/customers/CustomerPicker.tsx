/*
 * Shows a side panel in which a customer is picked from a list or entered in a short form.
 * CustomerPicker keeps the visibility and hands the rest of its props to the inner Picker, which
 * builds one CustomerChoice from them and starts it after the first render. That object holds the
 * tab index, the selection and the form, so list, form, header button and tab strip all read and
 * change the same state.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { HeaderBar, HeaderButton } from '../ui/HeaderBar';
import { Loaded } from '../ui/Loaded';
import { Overlay } from '../ui/Overlay';
import { useCramped, useShape } from '../ui/shape';
import { BottomTabStrip, type Tab } from '../ui/TabStrip';
import { CustomerChoice, type Opener } from './CustomerChoice';
import { CustomerList } from './CustomerList';
import { Person, person } from './person';
import { QuickCustomerForm } from './QuickCustomerForm';

interface Props extends Opener {
  visible: boolean;
  close: () => void;
}

/** Picks a customer, or makes a new one, over the screen that needs one. That screen closes it. */
export const CustomerPicker = ({ visible, close, ...opener }: Props) => (
  <Overlay visible={visible} side="right" onClose={close}>
    <Picker {...opener} close={close} />
  </Overlay>
);

/**
 * The order must match tab_index: 0 shows the list, 1 the form. A function, so that the words from
 * person() are asked for at render and not when the module loads.
 */
const tabs = (): Tab[] => [
  { icon: 'account-group', title: `Lista de ${person()}s` },
  { icon: 'account-plus', title: `${Person()} nuevo` },
];

const Picker = observer(function Picker({ close, ...opener }: Omit<Props, 'visible'>) {
  // Built from the props of the first render only; later changes of them don't reach it while the
  // panel stays mounted.
  const [choice] = useState(() => new CustomerChoice(opener));
  useEffect(() => void choice.start(), [choice]);
  const { width } = useShape();
  const [cramped, onLayout] = useCramped();
  // Hides the strip where there is little room. The body follows tab_index and not this, so a
  // half-filled form stays when the strip goes.
  const adds = choice.adds && !cramped;
  const save = () => {
    // What is wrong in the form must not stay below the keyboard.
    Keyboard.dismiss();
    void choice.quick.saveCustomer();
  };
  return (
    <View style={[styles.screen, { width }]} onLayout={onLayout} role="dialog" aria-label={`${Person()}s`}>
      <HeaderBar title={`${Person()}s`} onBack={close}>
        {choice.tab_index === 1 && <HeaderButton label="Guardar" icon="content-save" onPress={save} />}
      </HeaderBar>
      {choice.tab_index === 0 ? (
        <CustomerList choice={choice} adds={adds} customer={opener.customer} onSelect={choice.select} />
      ) : (
        <Loaded of={choice.quick.types}>
          {() => <QuickCustomerForm customer={choice.quick} incomplete={opener.update} />}
        </Loaded>
      )}
      {adds && <BottomTabStrip index={choice.tab_index} data={tabs()} onSelect={choice.selectTab} />}
    </View>
  );
});

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: 'white' },
});
