import QtQuick

// A page that can bring one of its items into its middle, as far as it can be moved.
Flickable {
    id: root

    function positionOf(item: Item): point {
        const middle = item.mapToItem(contentItem, item.width / 2, item.height / 2);
        return Qt.point(clamped(middle.x - width / 2, contentWidth - width), clamped(middle.y - height / 2, contentHeight - height));
    }
    function clamped(position: real, most: real): real {
        return Math.max(0, Math.min(position, most));
    }

    function focusOnItem(item: Item) {
        movement.stop();
        const position = positionOf(item);
        contentX = position.x;
        contentY = position.y;
    }
    function moveToItem(item: Item, duration: int) {
        const position = positionOf(item);
        movement.stop();
        horizontal.to = position.x;
        vertical.to = position.y;
        horizontal.duration = vertical.duration = duration;
        movement.start();
    }

    onMovementStarted: movement.stop() // the finger takes over

    ParallelAnimation {
        id: movement

        NumberAnimation {
            id: horizontal

            target: root
            property: "contentX"
            easing.type: Easing.OutQuad
        }

        NumberAnimation {
            id: vertical

            target: root
            property: "contentY"
            easing.type: Easing.OutQuad
        }
    }
}
